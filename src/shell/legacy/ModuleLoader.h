#pragma once

// Brings in what a feature needs before its older screens can be shown: a pack of skins, a logic module, or
// both.
//
//   InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_MESSAGE, [] {
//     InterfaceMgr::g_ui->showUI(UIDefines::UIID_MESSAGE);
//   });
//
// Packs come one after the other, in the order in which they were asked for, with the pending box up. One
// that cannot be had takes the box down and the player is told; its handler is not called, and the next
// request goes on. Asking again tries again.
//
// Logic modules are built in. A feature says how its own is made, and others find it by its name.

#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>

#include "base/Ref.h"
#include "base/Scope.h"

namespace velora {

class ModuleLoader {
 public:
  /// Gets the new module, or none when only a pack was asked for.
  using Handler = std::function<void(const Ref<Counted>& module)>;
  using Maker = std::function<Ref<Counted>()>;

  void addModule(const std::string& name, Maker maker) { modules_[name] = std::move(maker); }

  /// `uiPack` is a path such as "res/ui/ui_wine"; an empty one asks only for the module, which does not wait
  /// for any pack. The handler may be called at once for a pack that is there already.
  void load(Scope& scope, const std::string& uiPack, Handler handler, const std::string& module = {});
  /// Calls once the skin of an older screen is there, at once when it is already.
  void loadFor(Scope& scope, std::string_view id, std::function<void()> handler);

 private:
  struct Request {
    std::string uiPack, module;
    Handler handler;
  };
  void next();
  void loaded();
  void failed();
  void answer(const Request& request);

  std::map<std::string, Maker> modules_;
  std::set<std::string> packs_;   // that are there
  std::deque<Request> requests_;  // the first one is being served
  Scope scope_;
};

}  // namespace velora
