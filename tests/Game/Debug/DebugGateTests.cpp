/*
 * Checks who gets the debug tools and how they are used from the keyboard. A gate opens or closes
 * by the configuration, a white list and a black list, and takes the canvas, the menu, the keys
 * and registered objects along. The tests change it through Configure, as the live configuration
 * would, or directly with SetEnabled, and then let some frames pass so that the scene can follow.
 * The canvas tests build on an open gate with its menu showing.
 */
#include "Game/Debug/DebugHotKey.h"
#include "Game/Debug/DebugMenu.h"
#include "Game/Debug/DebugPersistable.h"
#include "Game/Debug/DebugService.h"
#include "Game/Debug/GenericDebugControls.h"
#include "Game/GameFixture.h"
#include "Game/Player/Inventory.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/Configuration/DebugConfigBridge.h"
#include "Engine/Services/EngineEvents.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Window/Input.h"
#include "OstrelSdk/OstrelService.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class DebugGateTest : public GameTest {
protected:
    // Applies the debug settings in this JSON, as if the live configuration had changed.
    void Configure(const std::string &root) {
        // DEVICE in the text becomes the id of this device, so that a case can list it. Only the
        // debug root is replaced. The event and the frames after it let the service react.
        ServiceRef<ConfigRootCache>()->Update(
            Kelvane::CommonSdk::Data::Obj("debug", Json::Parse(Replace(root, "DEVICE", Ostrel()))), {"debug"});
        Services::Event()->Dispatch<ConfigChangeEvent>();
        Step(3);
    }
    static std::string Ostrel() { return Kelvane::OstrelSdk::OstrelManager::GetOSTREL().value(); }
    void Press(KeyCode key) {
        // The key is down for a whole frame before it is let go, so that what looks at the keys
        // once per frame sees both.
        Input::PostKey(key, true);
        Step();
        Input::PostKey(key, false);
        Step(2);
    }
    // Counts on from F1, so it relies on the function keys being in a row: 2 gives F2.
    static KeyCode Function(int number) { return KeyCode(int(KeyCode::F1) + number - 1); }
    static bool HasMenus() { return Gate().Menu() && Gate().Menu()->IsActiveAndEnabled(); }
    static DebugService &Gate() { return dynamic_cast<DebugService &>(*ServiceRef<IDebugService>()); }
};

TEST_F(DebugGateTest, AClosedOneLeavesNoCanvasMenuOrKey) {
    int opened = 0;
    Services::Event()->AddEventHandler<DebugMenuOpen>([&] { ++opened; });
    // Runs before the gate was ever opened and again after it was closed. None of the twelve
    // function keys may open the menu, and a button asked for must not appear.
    const auto expectNothing = [&] {
        for (int key = 1; key <= 12; ++key)
            Press(Function(key));
        EXPECT_EQ(opened, 0);
        EXPECT_FALSE(SceneObject::Find("Controls") || HasMenus());
        SceneObject &place = *SceneObject::New("Place");
        Gate().CreateDebugButton(*place.GetTransform(), {}, "+", {});
        Step();
        EXPECT_TRUE(place.GetTransform()->Children().empty());
    };
    expectNothing();
    EXPECT_EQ(Gate().Menu(), nullptr);

    Configure(R"({"enabled": true})");
    EXPECT_TRUE(SceneObject::Find("Controls") && HasMenus());
    Press(Function(2));
    // The counter goes back to 0 here, since expectNothing expects 0 when it runs again below.
    EXPECT_EQ(std::exchange(opened, 0), 1);
    int closed = 0;
    Services::Event()->AddEventHandler<DebugMenuClose>([&] { ++closed; });
    Configure(R"({"enabled": false})");
    EXPECT_EQ(closed, 1) << "The canvas was open";
    // After closing, the menu still exists but is hidden. Before the first opening there was none.
    EXPECT_FALSE(Gate().Menu()->Showing());
    expectNothing();
}

TEST_F(DebugGateTest, TheBlackListWinsOverTheSwitchAndTheWhiteList) {
    const std::string device = Ostrel();
    const struct {
        std::string root;
        // The one entry of the white list that is handed to the service.
        std::string listed;
        bool isOpen;
    } cases[] = {
        {R"({"enabled": false})", "", false},
        {R"({"enabled": true})", "", true},
        {R"({"enabled": true, "blackList": ["another"]})", "", true},
        {R"({"enabled": true, "blackList": ["another", "DEVICE"]})", "", false},
        {R"({"enabled": false, "blackList": []})", device, true},
        {R"({"enabled": false, "blackList": []})", Device::UniqueId(), true},
        {R"({"enabled": false, "blackList": []})", ToLower(device), false},
        {Format(R"({{"enabled": true, "blackList": ["{0}"]}})", ToLower(device)), device, false},
    };
    // The white list opens the gate even when the switch is off, but only for an exact id: the one
    // in small letters doesn't count. The black list blocks it in small letters too, and wins even
    // if the white list has the device.
    for (const auto &expected : cases) {
        DebugService::DebugServiceData data;
        data.debugWhiteList = {expected.listed};
        Configure(expected.root);
        EXPECT_EQ(DebugService(data).Enabled(), expected.isOpen) << expected.root << " " << expected.listed;
        // The bridge is asked after the service was made and has to give the same answer.
        EXPECT_EQ(DebugConfigBridge::DebugEnabled(), expected.isOpen);
    }
}

TEST_F(DebugGateTest, WhatRegistersGoesAndComesWithIt) {
    SceneObject &tool = *SceneObject::New("Tool");
    // The component registers its object by itself, which is why registering it again throws. With
    // the gate closed, the object is switched off at once.
    tool.AddComponent<DebugObject>();
    EXPECT_FALSE(tool.IsActiveSelf());
    EXPECT_THROW(Gate().Register(tool), ArgumentError);
    Gate().SetEnabled(true);
    EXPECT_TRUE(tool.IsActiveSelf());
    Gate().SetEnabled(false);
    EXPECT_FALSE(tool.IsActiveSelf());
    // Tells whether the object was registered, so the second call gives false. The gate then
    // leaves the object alone, and opening it doesn't bring it back.
    EXPECT_TRUE(Gate().Unregister(tool));
    EXPECT_FALSE(Gate().Unregister(tool));
    Gate().SetEnabled(true);
    EXPECT_FALSE(tool.IsActiveSelf());
}

TEST_F(DebugGateTest, AKeyThatWasChosenStaysAndADamagedOneIsTheUsual) {
    const ServiceRef<IDebugPersistable> stored;
    Gate().SetEnabled(true);
    // Stores the value as the chosen keys, loads the canvas again and reads the key from a fresh
    // copy. The copy is destroyed at once, so that it doesn't stay in the scene for the next call.
    const auto keyWith = [&](const Value &chosen) {
        dynamic_cast<StateHandler &>(*stored).SetValue(DebugPersistable::HOT_KEYS, chosen);
        Gate().LoadMainDebugCanvas();
        Step(3);
        const std::vector<Ref<DebugHotKey>> keys = Gate().HotKeys();
        DebugHotKey *canvas = Instantiate(keys.front());
        const KeyCode code = canvas->HotKeyCode();
        DestroyImmediate(canvas->Host());
        return code;
    };
    // With nothing chosen, this is the default key that the damaged values are compared with.
    const KeyCode usual = keyWith(Dictionary());
    const std::string action = Gate().HotKeys().front()->ActionKey();
    EXPECT_EQ(keyWith(Dictionary{{action, "F9"}}), Function(9));
    // An unknown name, a number where a name belongs and a text in place of the whole dictionary
    // all lead back to the default.
    EXPECT_EQ(keyWith(Dictionary{{action, "Space bar"}}), usual);
    EXPECT_EQ(keyWith(Dictionary{{action, 5}}), usual);
    EXPECT_EQ(keyWith("broken"), usual);

    // Here the key itself writes the choice. Reading back what it stored must give the same key,
    // also for a character that has no name like F9.
    Gate().HotKeys().front()->UpdateHotKey(KeyCode(';'));
    EXPECT_EQ(keyWith(stored->HotKeys()), KeyCode(';'));
}

// Opens the gate first, then loads the canvas and shows its menu. The frames in between let each
// step take effect before the next.
struct DebugCanvasTest : DebugGateTest {
    DebugCanvasTest() {
        Gate().SetEnabled(true);
        Gate().LoadMainDebugCanvas();
        Step(3);
        Gate().Menu()->Show(true);
        Step(10);
    }
    // The name of the group or tool that has the keyboard.
    static std::string Reached() {
        // The selected object is a part of the group or tool, so the name is that of its parent.
        // Nothing selected gives an empty text.
        const SceneObject *selected = EventSystem::Current()->SelectedObject();
        return selected ? selected->GetTransform()->Parent()->Name() : "";
    }
    void Type(std::string_view text) {
        Input::PostText(text);
        Step();
    }
    void EndTyping() {
        // Longer than the pause that may lie between two letters, so the title counts as complete.
        // Pauses of 0.8 seconds still belong to one title.
        StepSeconds(1.1);
        Step();
    }
};

TEST_F(DebugCanvasTest, WhatIsTypedLeadsToAGroupOrTool) {
    // The letters arrive over 1.6 seconds in all, longer than the wait of EndTyping, so each one
    // starts the wait anew. Capitals make no difference: "stO" finds Store.
    Type("s");
    StepSeconds(0.8);
    Type("t");
    StepSeconds(0.8);
    Type("O");
    EndTyping();
    EXPECT_EQ(Reached(), "Store");
    Type("e");
    EXPECT_EQ(Reached(), "") << "Until the title is typed, no key presses anything";
    EndTyping();
    EXPECT_EQ(Reached(), "Events");

    Type("tick");
    EndTyping();
    TextField *field = TextField::Focused();
    ASSERT_TRUE(field) << "Its group has opened";
    Type("5");
    EXPECT_EQ(field->Text(), "5") << "and typing belongs to the field";
    // Return hands the number to the tool, which gives the player 5 tickets.
    Press(KeyCode::Return);
    EXPECT_EQ(Player().GetComponent<Inventory>()->GetCurrency(Store::Currencies::PRIZE_SHOP_TICKETS)->Quantity(), 5);
}

TEST_F(DebugCanvasTest, AnotherKeyIsChosenByPressingIt) {
    const std::vector<Ref<DebugHotKey>> keys = Gate().HotKeys();
    DebugHotKey &hotKey =
        **std::ranges::find(keys, "canvas", [](const Ref<DebugHotKey> &key) { return key->ActionKey(); });
    const KeyCode before = hotKey.HotKeyCode();
    // Types its way to a group, opens it with Return and clicks the button in the row of this
    // action. From then on the next key is taken as the new one.
    const auto choose = [&] {
        Type("def");
        Press(KeyCode::Return);
        StepSeconds(1.1);
        Transform *row = SceneObject::Find("HotKeys")->GetTransform()->Find(hotKey.ActionKey());
        row->GetComponentInChildren<Button>()->Click();
        Step();
    };
    choose();
    // A mouse button isn't accepted as a key and doesn't end the waiting, so the k that follows is
    // still taken.
    Press(KeyCode::Mouse0);
    EXPECT_EQ(hotKey.HotKeyCode(), before);
    Press(KeyCode('k'));
    EXPECT_EQ(hotKey.HotKeyCode(), KeyCode('k'));
    Press(KeyCode('l'));
    EXPECT_EQ(hotKey.HotKeyCode(), KeyCode('k')) << "It waits for one only";

    Gate().Menu()->Show(false);
    // The choice replaces the old key: that one no longer opens the menu, the new one does.
    Press(before);
    EXPECT_FALSE(Gate().Menu()->Showing());
    Press(KeyCode('k'));
    EXPECT_TRUE(Gate().Menu()->Showing());
}

}
}
