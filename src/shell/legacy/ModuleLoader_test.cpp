// Requests for packs and modules: one after the other, and none that stops the rest.

#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/LegacyTest.h"

namespace velora {
namespace {

// Has no content; the test only looks at whether it arrives.
struct Party : Counted {};

class ModuleLoaderTest : public LegacyTest {
 protected:
  ModuleLoaderTest() {
    // The pending box has its skin in this pack. The constructor waits for it, so that next() can
    // put the box up from the first request on.
    writePack("res/mui/login",
              zk::areaClip("wnd_tips_save", 100, 40, 1, child("label_content", 0, 0, 100, 20, true)));
    EXPECT_TRUE(until([&] { return layer->isUILoaded(UIDefines::UIID_PENDING); }));
  }
  bool pending() const { return static_cast<bool>(layer->getUI(UIDefines::UIID_PENDING)); }
  ModuleLoader::Handler note(const std::string& what) {
    return [this, what](const Ref<Counted>&) { heard += what + " "; };
  }

  ModuleLoader loader;
  std::string heard;
};

// The queue starts as a, a, missing, c. The second handler appends one more request for a, which
// therefore comes after c, and "a c again " is heard.
TEST_F(ModuleLoaderTest, AFailureIsSaidAndTheNextRequestGoesOn) {
  writePack("res/ui/a", zk::areaClip("skin_a", 10, 10));
  writePack("res/ui/c", zk::areaClip("skin_c", 10, 10));
  // The exception must not keep the request behind it from being served.
  loader.load(scope, "res/ui/a", [](const Ref<Counted>&) { throw std::runtime_error("a mistake"); });
  loader.load(scope, "res/ui/a", [&](const Ref<Counted>&) {
    heard += "a ";
    loader.load(scope, "res/ui/a", note("again"));
  });
  loader.load(scope, "res/ui/missing", note("missing"));
  loader.load(scope, "res/ui/c", note("c"));
  EXPECT_TRUE(pending());
  ASSERT_TRUE(until([&] { return heard == "a c again "; })) << heard;
  EXPECT_TRUE(layer->isUILoaded("skin_a") && layer->isUILoaded("skin_c"));
  // The one notice is for the missing pack; the handler that threw adds none.
  EXPECT_EQ(notices(), 1u);
  EXPECT_FALSE(pending());

  // The failure was not remembered, so the same path works once the file exists.
  writePack("res/ui/missing", zk::areaClip("skin_m", 10, 10));
  loader.load(scope, "res/ui/missing", note("found"));
  EXPECT_TRUE(until([&] { return heard == "a c again found "; }));
}

TEST_F(ModuleLoaderTest, BuiltInModulesWaitForNoPack) {
  loader.addModule("PartyManager", [] { return make<Party>(); });
  // Puts a pack in the queue first, to show that the module doesn't wait behind it.
  loader.load(scope, "res/ui/missing", note("missing"));
  Ref<Party> party;
  loader.load(
      scope, "", [&](const Ref<Counted>& module) { party = module.as<Party>(); }, "PartyManager");
  loader.load(scope, "", note("unknown"), "unknown");
  // Even a built-in module comes by the timer and not inside load(). The 200 that pass below cover
  // its delay of 100.
  EXPECT_FALSE(party);
  pass(200);
  EXPECT_TRUE(party);
  // Neither a pack that failed nor an unknown module calls its handler.
  EXPECT_EQ(heard, "");
}

// The test names only the screen; the path of the file has to agree with its row in kPacks.
TEST_F(ModuleLoaderTest, AScreenBringsItsPack) {
  writePack("res/ui/ui_wine", zk::areaClip(std::string(UIDefines::UIID_WINE_MIXED), 10, 10));
  bool there = false;
  loader.loadFor(scope, UIDefines::UIID_WINE_MIXED,
                 [&] { there = layer->isUILoaded(UIDefines::UIID_WINE_MIXED); });
  EXPECT_TRUE(until([&] { return there; }));
}

}  // namespace
}  // namespace velora
