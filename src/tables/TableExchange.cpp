/*
 * Builds the request for the tables and sorts the reply into an outcome; a set is handed out only
 * when both the package and the tables behind it decode.
 */
#include "tables/TableExchange.h"

#include "tables/ResManager.h"
#include "tables/codes.schema.h"
#include "tables/tables.schema.h"
#include "wire/JVTUtil.h"
#include "wire/codes.schema.h"

namespace velora {

cspkg::CSPkg makeTableRequest() {
  cspkg::CSPkg package;
  package.head.cmd = cspkg::CS_CMD_RESOURCE;
  auto& resource = package.body.resouce.emplace();
  resource.cmd = cspkg::CS_RESOURCE_REQ;
  auto& request = resource.content.resourceReq.emplace();
  // Without a complete set both fields keep their defaults, since rows from a partial one could
  // not be relied on.
  if (ResManager::isTableInfoRight()) {
    request.version = ResManager::getResVersion();
    request.loadTime = ResManager::getResTime();
  }
  return package;
}

TableReply readTableReply(wire::ByteBuffer& body) {
  const auto package = JVTUtil::instance().decode(&body);
  if (!package) return {};
  if (package->head.cmd == cspkg::CS_CMD_ERROR_RESULT) return {.outcome = TableReply::Outcome::Refused};
  auto tables = std::make_shared<cspkg::CSResourceRsp>();
  // Goes on in the same buffer where the package ended. On an error the half-filled set is
  // dropped.
  if (const int result = tables->decode(body)) {
    trace("tables decode error == ", wire::ErrorMap::getErrorString(result));
    return {};
  }
  return {.outcome = TableReply::Outcome::Tables, .tables = std::move(tables)};
}

}  // namespace velora
