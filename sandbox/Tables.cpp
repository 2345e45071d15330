/*
 * Builds the resource message from a folder of text tables, and a new player's club from a single
 * file. loadTables() finds the target field by the file's name, lets readTable() fill it through
 * its wire type and stores the row count in the field's counter. Only when all files are in does
 * complete() derive what they leave out, and then the furniture is sorted.
 */
#include "sandbox/Tables.h"

#include "sandbox/TableFile.h"
#include "tables/codes.schema.h"
#include "wire/Access.h"

namespace velora::sandbox {
namespace {

/// Fills in what the files leave out because it follows from other fields.
void complete(cspkg::CSResourceRsp& tables) {
  // Flags that follow from prices are always overwritten, whatever a file says. specialType,
  // sortId and mobileName are filled only if they are still 0 or empty.
  for (cspkg::CSResDecoration& piece : tables.decoration) {
    piece.CanBuyInPaperMoney = piece.BuyPriceInPaperMoney > 0;
    piece.CanBuyInGold = piece.BuyPriceInGold > 0;
    const bool onSale = piece.CanBuyInPaperMoney || piece.CanBuyInGold;
    if (!piece.specialType) piece.specialType = onSale ? cspkg::CS_TYPE_COMMON : cspkg::CS_TYPE_FREE;
    if (!piece.sortId) piece.sortId = piece.ID;
    if (piece.mobileName.empty()) piece.mobileName = piece.Name;
  }
  for (cspkg::CSResPackage& item : tables.resPackage) {
    if (!item.iconId) item.iconId = item.id;
    item.canBuyInPaperMoney = item.priceInPaperMoney > 0;
    item.canBuyInGold = item.priceInGold > 0 || item.isShowInShop;  // the shop lists nothing without it
    item.canRecycle = item.recyclePrice > 0;
  }
  for (cspkg::CSResNPCAction& figure : tables.npcAction) {
    // A figure with an NPCID of 256 or more and no ID of its own keeps 0.
    if (!figure.ID && figure.NPCID < 256) figure.ID = figure.NPCID;
  }
  for (cspkg::CSResAvatar& outfit : tables.avatar) {
    outfit.canBuyInGold = outfit.goldPrice > 0;
    outfit.canBuyInCash = outfit.cashPrice > 0;
    outfit.canExchangeWithPartyScore = outfit.partyScoreExchangePrice > 0;
  }
}

}  // namespace

std::filesystem::path dataFolder() {
  // On Linux this link leads to the running program, so the result does not depend on the working
  // directory.
  return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "app/sandbox";
}

std::shared_ptr<cspkg::CSResourceRsp> loadTables(const std::filesystem::path& folder) {
  auto tables = std::make_shared<cspkg::CSResourceRsp>();
  const wire::Type& type = wireType(tables.get());
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    const std::filesystem::path& file = entry.path();
    if (file.extension() != ".table") continue;
    const auto field =
        std::find_if(type.fields.begin(), type.fields.end(), [&](const wire::Field& candidate) {
          return candidate.form == wire::Form::Counted && file.stem() == candidate.name;
        });
    // A misspelt file name thus stops the loading instead of leaving a table empty unnoticed.
    if (field == type.fields.end()) throw TableError(file.string() + " is named after no table");
    char* rows = wire::memberOf(*field, static_cast<void*>(tables.get()));
    readTable(file, *field->type, rows);
    std::size_t count = 0;
    field->type->view(rows, count);
    if (count > field->limit) {
      throw TableError(file.string() + " has more than " + std::to_string(field->limit) + " rows");
    }
    // `refer` is the offset of the counter that belongs to the list. 80 rows in wine.table set
    // wineCount to 80.
    wire::number(reinterpret_cast<char*>(tables.get()) + field->refer) = static_cast<std::uint32_t>(count);
  }
  complete(*tables);
  // Furniture stands in its file by kind; readers want it by number.
  std::stable_sort(tables->decoration.begin(), tables->decoration.end(),
                   [](const auto& a, const auto& b) { return a.ID < b.ID; });
  tables->isUpdate = cspkg::CS_UPDATE_RES_YES;
  return tables;
}

cspkg::CSClubDecorationList newClub(const std::filesystem::path& file) {
  cspkg::CSClubDecorationList club;
  club.items = readTable<cspkg::CSClubDecorationItem>(file);
  // The message carries its length separately, so it must follow the items.
  club.count = static_cast<std::uint32_t>(club.items.size());
  return club;
}

}  // namespace velora::sandbox
