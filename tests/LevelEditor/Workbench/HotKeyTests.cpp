/*
 * Tests how key presses become action calls, from posted input through PexlarHotKeyManager to a
 * listener component that records the texts it gets. The fixture sets up a configuration, a key
 * definition with two contexts and a manager created from it, and turns on the Edit context. The
 * tests then change contexts, focus, dialogs or user settings between presses and compare the
 * recorded texts, where an empty list means that no action ran. Later expectations in a test build
 * on the changes before them.
 */
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/ContentFixture.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Workbench/UserSandbox.h"

namespace LevelEditor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Definition = PexlarHotKeyMappingDefinition;
using Modifier = Definition::KeyModifier;

class Listener final : public Component {
public:
    void Hear(const std::string &param) { heard.push_back(param); }
    // Lists Hear in the type description, since the actions below name the method by the text
    // "Hear".
    static void Describe(TypeDescription<Listener> type) { type.Base<Component>().Methods<&Listener::Hear>(); }
    std::vector<std::string> heard;
};
DESCRIBED_TYPE(Listener, "Tests.HotKeyListener")

class HotKeyTest : public ContentTest {
protected:
    HotKeyTest() {
        RootDirectoryInfo workspace;
        workspace.directoryName = "content/workspace";
        workspace.isWorkspace = true;
        main->rootDirectories = {workspace};
        config->configDB = {main.get()};
        PexlarConfig::SetInstance(config.get());
        // "copy" needs Control, "cut" needs no modifier. The Layers mapping has no text and spans
        // the keys 1 to 9, so its action gets the pressed key's distance from the first key
        // instead.
        keys->mappingContexts = {
            {"Edit", "", {{"copy", {KeyCode('c'), KeyCode::None, Modifier::Control}}, {"cut", {KeyCode('x')}}}},
            {"Layers", "", {{"", {KeyCode('1'), KeyCode('9')}}}}};
        manager = keys->Create(SceneObject::New("Tab"));
        listener = manager->AddComponent<Listener>();
        // Both contexts call the same listener, so the text alone shows which mapping answered.
        for (const char *context : {"Edit", "Layers"})
            manager->RegisterContextAction(context, {{.funcName = "Hear"}, listener});
        manager->ActivateContext("Edit");
    }

    // Presses the keys, and returns the texts that the action gets.
    std::vector<std::string> Press(std::initializer_list<KeyCode> pressed) {
        listener->heard.clear();
        // All keys go down before a single step, so a modifier and its key are seen in the same
        // frame. The second round releases them, so the next call starts with no key held.
        for (const bool isDown : {true, false}) {
            for (const KeyCode key : pressed)
                Input::PostKey(key, isDown);
            Step();
        }
        return listener->heard;
    }

    // PexlarConfig is handed plain pointers to main and config, so the fixture has to own these
    // assets for the whole test.
    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    const Owned<Definition> keys = CreateAsset<Definition>();
    PexlarHotKeyManager *manager = nullptr;
    Listener *listener = nullptr;
};

}

TEST_F(HotKeyTest, OnlyTheContextsThatAreOnHearTheirKeys) {
    EXPECT_THAT(Press({KeyCode::LeftControl, KeyCode('c')}), ElementsAre("copy"));
    // With a key that needs a modifier, other modifiers may be held, too. With a key that needs none, no modifier may
    // be held.
    EXPECT_THAT(Press({KeyCode::LeftControl, KeyCode::RightShift, KeyCode('c')}), ElementsAre("copy"));
    EXPECT_THAT(Press({KeyCode('c')}), IsEmpty());
    EXPECT_THAT(Press({KeyCode('x')}), ElementsAre("cut"));
    EXPECT_THAT(Press({KeyCode::LeftShift, KeyCode('x')}), IsEmpty());

    // A tab behind another one gets no keys.
    auto *const hidden = manager->AddComponent<CanvasGroup>();
    // The group sits on the manager's own object. It is made interactable again below, as the
    // later presses would otherwise hear nothing for the wrong reason.
    hidden->SetInteractable(false);
    EXPECT_THAT(Press({KeyCode('x')}), IsEmpty());
    hidden->SetInteractable(true);

    // Layers is registered but not yet activated.
    EXPECT_THAT(Press({KeyCode('3')}), IsEmpty());
    manager->ActivateContext("Layers");
    manager->DeactivateContext("Edit");
    // Activating a name that no mapping has must do no harm to the other contexts.
    manager->ActivateContext("Nothing");
    // Key 3 lies two after the range's first key, 1, hence "2".
    EXPECT_THAT(Press({KeyCode('3')}), ElementsAre("2"));
    // One mapping calls its action once a frame, even with two of its keys down. The lower key
    // wins although 9 was posted first: 4 gives "3", and the "8" of key 9 is not heard.
    EXPECT_THAT(Press({KeyCode('9'), KeyCode('4')}), ElementsAre("3"));
    EXPECT_THAT(Press({KeyCode('x')}), IsEmpty());
    // If a context is both activated and deactivated within one frame, it ends up active.
    manager->ActivateContext("Edit");
    manager->DeactivateContext("Edit");
    EXPECT_THAT(Press({KeyCode('x')}), ElementsAre("cut"));
    manager->ClearAllContexts();
    EXPECT_THAT(Press({KeyCode('x')}), IsEmpty());
}

TEST_F(HotKeyTest, TypingAndDialogsKeepThemToThemselves) {
    auto *const events = SceneObject::New("Events")->AddComponent<EventSystem>();
    auto *const field = SceneObject::New<RectTransform>("Field")->AddComponent<TextField>();
    // While a text field is selected, keys are typing and must not run actions; clearing the
    // selection brings them back.
    events->SetSelectedObject(field->Host());
    EXPECT_THAT(Press({KeyCode('x')}), IsEmpty());
    events->SetSelectedObject(nullptr);
    EXPECT_THAT(Press({KeyCode('x')}), ElementsAre("cut"));

    // The second argument makes a manager for dialogs. It shares the listener, so a press that
    // both managers answered would be heard twice.
    PexlarHotKeyManager *const modal = keys->Create(SceneObject::New("Dialogs"), true);
    modal->RegisterContextAction("Edit", {{.funcName = "Hear"}, listener});
    modal->ActivateContext("Edit");
    // With the ordinary manager off, silence here proves that the dialog manager ignores keys
    // while no dialog is open.
    manager->SetEnabled(false);
    EXPECT_THAT(Press({KeyCode('x')}), IsEmpty());
    SceneObject::New("Dialog")->AddComponent<Norvex::DesktopDialog>();
    EXPECT_THAT(Press({KeyCode('x')}), ElementsAre("cut"));
    // Both managers are on now, yet "cut" arrives once: the open dialog silences the ordinary one.
    manager->SetEnabled(true);
    EXPECT_THAT(Press({KeyCode('x')}), ElementsAre("cut"));
    // With a second dialog open, neither manager answers.
    SceneObject::New("Dialog")->AddComponent<Norvex::DesktopDialog>();
    EXPECT_THAT(Press({KeyCode('x')}), IsEmpty());
}

TEST_F(HotKeyTest, AUsersOwnKeysGoOverThoseOfHisManagerAlone) {
    UserSettingsDefinition &settings = UserSettingsDefinition::Instance();
    // A key map is chosen here before there is a user folder to read it from, so raising the
    // change must leave the sandbox unset.
    settings.customKeyMap = "Keys";
    Step();
    config->RaiseKeyMapSettingsChanged();
    EXPECT_FALSE(config->userSandboxFolder);

    settings.name = "ann";
    PexlarUtils::TrySetupUserSandbox();
    ASSERT_TRUE(config->userSandboxFolder);
    // The path is the workspace's directory name, then "Users", then the user's name.
    EXPECT_EQ(config->userSandboxFolder->directoryName, "content/workspace/Users/ann");
    std::filesystem::create_directories(ContentLoader::Current().Root() / "workspace/Users/ann");
    // The user's map moves "cut" from X to D and adds "more" on M. Its Unknown context also uses
    // X, which must not bring that key back to life.
    Write("workspace/Users/ann/Keys", R"({"type": "PexlarHotKeyMappingDefinition", "mappingContexts": [
        {"contextName": "Edit", "keyActionMappings": [{"param": "cut", "keyInfo": {"keyCodeStart": "D"}},
                                                      {"param": "more", "keyInfo": {"keyCodeStart": "M"}}]},
        {"contextName": "Unknown", "keyActionMappings": [{"param": "x", "keyInfo": {"keyCodeStart": "X"}}]}]})");
    settings.customKeyMap = "Keys.json";
    config->RaiseKeyMapSettingsChanged();
    EXPECT_THAT(Press({KeyCode('x')}), IsEmpty());
    EXPECT_THAT(Press({KeyCode('d')}), ElementsAre("cut"));
    EXPECT_THAT(Press({KeyCode('m')}), ElementsAre("more"));
    // The user's keys may not be written into the shared definition, where "cut" is still on X.
    EXPECT_EQ(keys->mappingContexts[0].keyActionMappings[1].keyInfo.keyCodeStart, KeyCode('x'));
    // A context that was off has kept its action.
    manager->ActivateContext("Layers");
    EXPECT_THAT(Press({KeyCode('1')}), ElementsAre("0"));
}

}
