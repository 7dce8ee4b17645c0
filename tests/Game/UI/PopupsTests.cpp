/*
 * Follows popups from the request through opening, covering, closing and reuse, and checks the
 * answers, skipped names, errors and input blockade they leave. The first tests use the scripted
 * popups of PopupsTest, where two frames suffice to make one. Those on GameTest use the game's own
 * templates and therefore wait for movements to end. A request is either displayed over what is
 * open or kept in a single place for the next popup, and a popup that was closed may come back
 * from the pool as the same object.
 */
#include "Game/GameFixture.h"
#include "Game/ShownParts.h"
#include "Game/UI/PopupsFixture.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/PopupAnimatorStates.h"
#include "Foundation/Text.h"
#include "Game/Events/NetworkEvents.h"
#include "Game/UI/BackButton.h"
#include "Game/UI/BasicMessagePopup.h"
#include "Game/UI/BgOverlay.h"
#include "Game/UI/PopupButton.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Window/Input.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using namespace Norvex;

namespace Tarrowby {

TEST_F(PopupsTest, OneFollowsTheOtherAndEachIsUsedAgain) {
    const auto first = ConfigOf(Gift, "first"), second = ConfigOf(Quiz, "second");
    popups->SetNextPopup(first);
    EXPECT_TRUE(popups->Showing() && IsInputBlocked()) << "from the start";
    Step(2);
    AbstractPopup *gift = popups->CurrentPopup();
    ASSERT_TRUE(gift && gift->Config() == first);

    popups->SetNextPopup(second);
    // There is one place for the next popup, and the earlier request keeps it. The third is
    // dropped with an error.
    popups->SetNextPopup(ConfigOf(Gift, "third"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Next Popup is already set")));
    gift->Affirmative();
    // An answer has been given already, so closing afterwards does not add "first no".
    gift->Close();
    EXPECT_THAT(answers, ElementsAre("first yes"));
    Step(2);
    // The waiting request follows without another call, and the gift has left the stack.
    ASSERT_EQ(popups->CurrentPopupConfig(), second);
    EXPECT_TRUE(popups->HasPopupConfigTypeOnStack(Quiz) && !popups->HasPopupConfigTypeOnStack(Gift));

    // Opens the gift popup again, over the quiz.
    EXPECT_TRUE(popups->DisplayImmediate(ConfigOf(Gift, "fourth")));
    EXPECT_EQ(popups->CurrentPopup(), gift) << "the same one, at once";
    // The quiz was covered, not closed. It is current again at once and goes on blocking the
    // input.
    gift->Close();
    EXPECT_EQ(popups->CurrentPopupConfig(), second);
    EXPECT_TRUE(IsInputBlocked());
    popups->CurrentPopup()->Close();
    EXPECT_THAT(answers, ElementsAre("first yes", "fourth no", "second no"));
    EXPECT_FALSE(popups->Showing() || IsInputBlocked());
}

TEST_F(PopupsTest, WhatCannotOpenLeavesNothingBehind) {
    const auto invalid = ConfigOf(Gift, "invalid"), refused = ConfigOf(Gift, "refused");
    invalid->isValid = refused->isAccepted = false;
    // Both are refused, but just the null leaves an error. An invalid configuration is turned down
    // silently.
    EXPECT_FALSE(popups->DisplayImmediate(nullptr) || popups->DisplayImmediate(invalid));
    EXPECT_EQ(Open(refused), nullptr);
    EXPECT_EQ(Open(ConfigOf(Missing, "missing")), nullptr);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("config is null"), HasSubstr("Setup returned false. configType: 1"),
                                          HasSubstr("futurePopup value is null: 3")));
    // The refused popup came as far as its setup, so its close actions run. The invalid and the
    // missing one never had a popup and give no answer.
    EXPECT_THAT(answers, ElementsAre("refused no"));
    EXPECT_FALSE(popups->Showing() || IsInputBlocked());

    const auto open = ConfigOf(Gift, "open");
    ASSERT_TRUE(Open(open));
    // An open popup rules out its own configuration and also any other of the same type.
    EXPECT_FALSE(popups->DisplayImmediate(open) || popups->DisplayImmediate(ConfigOf(Gift, "twin")));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("already in the view stack"), HasSubstr("config.Type(1) ==")));
    // The next popup is no longer valid when its turn comes.
    popups->SetNextPopup(ConfigOf(Quiz, "late"));
    // The configuration was valid when it was requested, so it took the place of the next popup.
    // It is asked again when its turn comes, and the input must be freed although nothing follows.
    std::static_pointer_cast<TestConfig>(popups->NextPopup())->isValid = false;
    popups->CurrentPopup()->Close();
    EXPECT_FALSE(popups->Showing() || IsInputBlocked());
}

TEST_F(PopupsTest, AnActionMayOpenTheNextPopup) {
    const auto first = ConfigOf(Gift, "first"), second = ConfigOf(Quiz, "second");
    // Without pooling the popup is destroyed after closing instead of being kept. That is why it
    // is held in a Ref, which becomes false when its object is gone.
    first->usePooling = false;
    // Runs while the first popup is still closing. The blockade must pass to the second one
    // without a gap, or the player could touch what lies behind.
    first->closeActions = {[&] { popups->DisplayImmediate(second); }};
    const Ref<AbstractPopup> popup = Open(first);
    popup->Close();
    EXPECT_TRUE(IsInputBlocked()) << "while the second one is made";
    Step(2);
    EXPECT_FALSE(popup);
    EXPECT_EQ(popups->CurrentPopup()->Config(), second);
}

TEST_F(PopupsTest, ToastsLeaveTheInputFree) {
    ASSERT_TRUE(Open(ConfigOf(Toast, "toast")));
    EXPECT_FALSE(IsInputBlocked());
    EXPECT_TRUE(popups->DisplayImmediate(ConfigOf(Gift, "gift")));
    Step(2);
    EXPECT_TRUE(IsInputBlocked());
    // The toast is still open below. It never blocked the input, so closing the gift frees it.
    popups->CurrentPopup()->Close();
    EXPECT_FALSE(IsInputBlocked());
}

TEST_F(PopupsTest, AllCanBeClearedOrLeftWithTheScreen) {
    int timesCleared = 0;
    const Action count = [&] { ++timesCleared; };
    popups->ClearPopups(count);
    // With nothing to clear, there is nothing to wait for and the callback comes immediately.
    EXPECT_EQ(timesCleared, 1) << "at once";

    popups->DisplayImmediate(ConfigOf(Gift, "still being made"));
    // The popup has been requested but not made yet. Clearing must call back and also keep it from
    // appearing in the frames that follow.
    popups->ClearPopups(count);
    // Compares the count with 2 and sets it back to 1, so the next clearing brings it to 2 again.
    EXPECT_EQ(std::exchange(timesCleared, 1), 2);
    EXPECT_FALSE(popups->Showing());
    Step(2);
    EXPECT_FALSE(popups->CurrentPopup());

    Open(ConfigOf(Gift, "below"));
    popups->DisplayImmediate(ConfigOf(Quiz, "above"));
    Step(2);
    popups->ClearPopups(count);
    EXPECT_EQ(timesCleared, 2);
    EXPECT_FALSE(popups->Showing() || popups->CurrentPopup());
    // Clearing with a callback runs no close actions. In the test of the skipped requests,
    // ClearPopups gets no callback and the top popup does answer "no".
    EXPECT_THAT(answers, IsEmpty());

    ASSERT_TRUE(Open(ConfigOf(Gift, "left")));
    // The views are taken away without the popup manager, which learns of it from the event. It
    // then has to give the close answer and forget the popup.
    ServiceRef<IUserInterfaceService>()->ClearViewStack();
    Services::Event()->Dispatch<RootCanvasViewChangedEvent>();
    EXPECT_THAT(answers, ElementsAre("left no"));
    EXPECT_FALSE(popups->Showing());
}

TEST_F(PopupsTest, ACountdownEndsWithItsPopupHoweverThatEnds) {
    services.Bind<SecondTicker>();
    // Three ways for a popup to end: closed by force, swept away with the screen, and cleared
    // while it lies below another one.
    const Action ends[] = {[this] { popups->CurrentPopup()->ForceClose(); },
                           [this] {
                               ServiceRef<IUserInterfaceService>()->ClearViewStack();
                               Services::Event()->Dispatch<RootCanvasViewChangedEvent>();
                           },
                           [this] {
                               popups->DisplayImmediate(ConfigOf(Quiz, "above"));
                               Step(2);
                               popups->ClearPopups();
                           }};
    int seconds = 0;
    for (const Action &end : ends) {
        // The gift comes from the pool in later rounds. If the ticker still followed it from an
        // earlier round, one second would count more than once.
        SecondTicker::Follow({Open(ConfigOf(Gift, "gift")), [&seconds] { ++seconds; }});
        StepSeconds(1);
        EXPECT_EQ(std::exchange(seconds, 0), 1) << "also when the popup is used again";
        end();
        // Two further seconds without a count show that the countdown does not live on with the
        // pooled object.
        StepSeconds(1);
        StepSeconds(1);
        EXPECT_EQ(seconds, 0);
    }
}

TEST_F(PopupsTest, EveryRequestThatVanishesIsSkippedOnce) {
    popups->SetNextPopup(ConfigOf(Missing, "missing"));
    const auto open = ConfigOf(Gift, "open"), late = ConfigOf(Quiz, "late");
    Open(open);
    // Asks for the popup that is open. This is an error, but the popup does not vanish, so it must
    // not be reported as skipped.
    popups->SetNextPopup(open);
    popups->SetNextPopup(ConfigOf(Gift, "twin"));
    popups->SetNextPopup(ConfigOf(Quiz, "cleared"));
    // The place is taken by "cleared", so this newer request is skipped first. ClearNextPopup then
    // skips the older one.
    popups->SetNextPopup(ConfigOf(Quiz, "too many"));
    popups->ClearNextPopup();
    popups->SetNextPopup(late);
    // Turns invalid while it waits, so it is skipped when "open" closes.
    late->isValid = false;
    popups->CurrentPopup()->Close();
    Open(ConfigOf(Gift, "below"));
    popups->DisplayImmediate(ConfigOf(Quiz, "above"));
    Step(2);
    popups->ClearPopups();
    // The popup below had been shown but was covered when everything was cleared, so it counts as
    // skipped, while the one above it gives its close answer.
    EXPECT_THAT(skipped, ElementsAre("missing", "twin", "too many", "cleared", "late", "below"));
    EXPECT_THAT(answers, ElementsAre("open no", "above no"));
    EXPECT_FALSE(popups->Showing());
    // The four errors fit the missing template, the repeated "open", its twin and the one too
    // many.
    EXPECT_EQ(TakeErrors().size(), 4);
}

TEST_F(PopupsTest, OfflineAMessageTakesThePlaceOfWhatNeedsTheNetwork) {
    const auto shop = ConfigOf(Shop, "shop");
    // This definition requires a connection, so opening pings first and waits. Two frames are not
    // enough without an answer.
    EXPECT_FALSE(Open(shop)) << "until the answer has come";
    connection->Answer(false);
    Step(2);
    EXPECT_THAT(skipped, ElementsAre("shop"));
    // The popup on the screen has the configuration of the message, whereas the service still
    // names the shop as its current request. The two must be told apart, and closing the message
    // ends both.
    EXPECT_EQ(dynamic_cast<BasicMessagePopupConfig &>(*popups->CurrentPopup()->Config()).mainText,
              "network_unavailable_body");
    EXPECT_EQ(popups->CurrentPopupConfig(), shop);
    popups->CurrentPopup()->Close();
    EXPECT_FALSE(popups->Showing() || popups->CurrentPopupConfig());

    popups->SetNextPopup(shop);
    connection->Answer(true);
    Step(2);
    popups->CurrentPopup()->Close();
    // No answer is given here. The shop was made in the round before, and a pooled popup opens
    // without another ping.
    EXPECT_TRUE(Open(shop)) << "from the pool, without asking";
}

TEST_F(PopupsTest, AnOverrideGroupExchangesTemplates) {
    Write("winter", R"({"type": "Template", "object": {"name": "Winter", "components": {"Tests.TestPopup": {}}}})");
    const auto group = Load<PopupOverrideGroup>("group", R"({"type": "PopupOverrideGroup",
        "overrideGroup": [{"defaultPopupDefinition": "popups#gift", "overrideTemplate": "winter"}]})");
    int timesComplete = 0;
    Services::Event()->AddEventHandler<PopupPreWarmCompleteEvent>([&] { ++timesComplete; });
    const Ref<AbstractPopup> plain = Open(ConfigOf(Gift, "plain"));
    // The same group comes twice, then none. The null needs its type spelled out because the
    // elements of the list must agree in type.
    for (PopupOverrideGroup *chosen : {group, group, static_cast<PopupOverrideGroup *>(nullptr)}) {
        popups->SetPopupOverrideGroupAndPreWarm(chosen);
        Step(2);
        popups->SetNextPopup(ConfigOf(Gift, "gift"));
        // No frame passes after the request, so the popup can only be one that was prepared by the
        // call above.
        ASSERT_TRUE(popups->CurrentPopup()) << "it was made ahead";
        // The name shows which template was used: the winter one for a group, the plain one
        // without.
        EXPECT_EQ(popups->CurrentPopup()->Name() == "Winter(Clone)", chosen != nullptr);
    }
    // Nothing in this test closes a popup. The exchange itself has to remove the one that is open,
    // since a second gift would otherwise be refused as a twin.
    EXPECT_FALSE(plain);
    EXPECT_EQ(timesComplete, 3);
    EXPECT_FALSE(Services::Blockade()->IsBlocked(BlockadeType::Loading));
}

TEST_F(PopupsTest, TheBackKeyClosesOnlyTheTopPopupAndOnlyWhereItMay) {
    Write("never", R"({"type": "ConstantValidator"})");
    Load<AssetInstaller>("keys",
                         R"({"type": "InputServiceInstaller", "handlerTypes": ["Tarrowby.AndroidBackButtonTB1"]})")
        ->InstallBindings();
    // The handler has just been bound by the installer. It has to be created before it can hear
    // the key.
    services.ResolveRoots();
    // A press consists of the key going down and up. The frames afterwards let the input be read
    // and the popup close.
    const auto press = [&] {
        Input::PostKey(KeyCode::Escape, true);
        Input::PostKey(KeyCode::Escape, false);
        Step(2);
    };
    AbstractPopup *below = Open(ConfigOf(Gift, "below"));
    popups->DisplayImmediate(ConfigOf(Quiz, "above"));
    Step(2);
    // The show animation of the lower popup only ends now.
    below->GetComponent<AndroidBackButtonListenerTB1>()->Disable();
    // A popup that finishes its show animation late, while it is covered, must not take the key
    // from the one above it.
    below->OnShowComplete();
    press();
    EXPECT_THAT(answers, ElementsAre("above no"));

    Load<AssetInstaller>("veto",
                         R"({"type": "BackButtonValidatorServiceInstaller", "config": {"validatorList": ["never"]}})")
        ->InstallBindings();
    // The popup that is left would close at this press, but a validator now has its say and
    // refuses.
    press();
    EXPECT_TRUE(below->IsOpen());
}

TEST_F(PopupsTest, ButtonsReportTheirClicks) {
    // Replaces the template from the fixture, so it must be written before a popup is opened in
    // this test.
    Write("popup", R"({"type": "Template", "object": {
        "components": {"Tests.TestPopup": {"doNotTrackTheseButtons": ["Quiet"]}},
        "children": [
            {"name": "Plain", "active": false, "components": {"Button": {}}},
            {"name": "Named", "components": {"Button": {}, "DefaultButtonIdOverrider": {"idOverride": "Buy"}}},
            {"name": "Quiet", "components": {"Button": {}}}]}})");
    std::vector<std::string> clicks;
    Services::Event()->AddEventHandler<PopupClickEvent>(
        [&](PopupClickEvent &click) { clicks.push_back(Join(" ", {click.ItemID(), click.Identifier, click.Source})); });
    Services::Event()->AddEventHandler<AppItemClickedEvent>(
        [&](AppItemClickedEvent &click) { clicks.push_back(click.ItemID() + " " + click.Identifier); });
    const auto config = ConfigOf(Gift, "gift");
    config->AnalyticsSource = "badge";
    // Passing true includes inactive objects. Plain is switched off, yet its click has to be
    // reported. Quiet is listed as not tracked and leaves no entry.
    for (Button *button : Open(config)->GetComponentsInChildren<Button>(true))
        button->Click();
    // This button does not belong to a popup and is reported by the other event. Play is a view
    // itself, but the item named is the outer view, Map(Clone).
    Instantiate(
        Load<SceneObject>("map", R"({"type": "Template", "object": {"name": "Map", "components": {"CanvasView": {}},
        "children": [{"name": "Play", "components": {"CanvasView": {}, "Button": {}}}]}})"))
        ->GetComponentInChildren<Button>()
        ->Click();
    EXPECT_THAT(clicks, ElementsAre("gift Plain badge", "gift Buy badge", "Map(Clone) Play"));
}

TEST_F(PopupsTest, OtherControlsAndTheKeyReportTheirClicksToo) {
    Write("popup",
          R"({"type": "Template", "object": {"components": {"Tests.TestPopup": {}, "PopupClickEventDispatcher": {}},
        "children": [{"name": "Tab", "components": {"Button": {}}}]}})");
    std::vector<std::string> clicks;
    Services::Event()->AddEventHandler<PopupClickEvent>(
        [&](PopupClickEvent &click) { clicks.push_back(click.Identifier + " " + click.Source); });
    const auto config = ConfigOf(Gift, "gift");
    config->AnalyticsSource = "badge";
    AbstractPopup *popup = Open(config);
    Step();
    // The dispatcher is handed the control directly, and names it together with the source of the
    // popup it sits on.
    popup->GetComponent<PopupClickEventDispatcher>()->Dispatch(*popup->GetComponentInChildren<Button>());

    bool mayClose = true;
    // The condition refers to mayClose itself, so changing the variable later changes what the
    // handler allows.
    const AndroidBackButtonPopupHandler handler(*popup, [&] { return mayClose; });
    const auto isOpenAfterKey = [&] {
        Input::PostKey(KeyCode::Escape, true);
        Input::PostKey(KeyCode::Escape, false);
        Step(2);
        return popup->IsOpen();
    };
    popups->DisplayImmediate(ConfigOf(Quiz, "above"));
    EXPECT_TRUE(isOpenAfterKey()) << "it watches from the next close on";
    // Closing the upper popup is what makes the handler start listening. From here the condition
    // decides.
    popups->CurrentPopup()->Close();
    mayClose = false;
    EXPECT_TRUE(isOpenAfterKey());
    mayClose = true;
    EXPECT_FALSE(isOpenAfterKey());
    // The popup is closed, so another press must not report a second click.
    isOpenAfterKey();
    EXPECT_THAT(clicks, ElementsAre("Tab badge", "AndroidBackButtonClose badge"));
}

TEST_F(PopupsTest, AnOverlayGoesWhenItIsHiddenAndNeverDarkensOnTheWay) {
    const auto isBlocked = [] { return Services::Blockade()->IsBlocked(BlockadeType::Popups); };
    const auto config = std::make_shared<CanvasViewConfig>();
    const RawImage *dim = overlay->GetComponentInChildren<RawImage>(true);
    overlay->ShowOverlay(config);
    overlay->HideOverlay(true);
    // The overlay is partly faded after 15 frames. A second request to hide must go on from there;
    // starting over from full darkness would make the alpha rise.
    Step(15);
    const float halfway = dim->Color().a;
    overlay->HideOverlay(true);
    EXPECT_LE(dim->Color().a, halfway);
    Step(40);
    EXPECT_FALSE(overlay->IsActive() || isBlocked());

    const auto atOnce = Instantiate(Load<BgOverlay>("atOnce", R"({"type": "Template", "object": {
        "components": {"BgOverlay": {"backgroundImage": "Dim", "blockadeType": "Popups"}},
        "children": [{"name": "Dim", "active": false, "components": {"RawImage": {}}}]}})"),
                                    screens);
    atOnce->ShowOverlay(config);
    // Shown and hidden within one frame, before any fading could happen. The blockade still holds
    // at that moment and has to be gone one frame later.
    atOnce->HideOverlay(true);
    EXPECT_TRUE(isBlocked());
    Step();
    EXPECT_FALSE(atOnce->IsActive() || isBlocked());

    config->useSnapshotBackground = true;
    overlay->ShowOverlay(config);
    // The overlay waits for a picture of the screen. A picture that arrives after hiding must not
    // bring the overlay or its blockade back.
    overlay->HideOverlay();
    Step(2);
    EXPECT_FALSE(overlay->IsActive() || isBlocked()) << "hidden before its picture was taken";
}

TEST_F(PopupsTest, TwoLayoutsFollowTheScreenAlsoFromThePool) {
    services.Bind<IScreenManager, ScreenManager>();
    Write("popup", R"({"type": "Template", "object": {
        "components": {"AutoRotatingPopup": {"portraitCanvasView": "Tall", "landscapeCanvasView": "Wide"}},
        "children": [{"name": "Tall", "components": {"CanvasView": {}}}, {"name": "Wide", "active": false, "components": {"CanvasView": {}}}]}})");
    const ServiceRef<IScreenManager> screen;
    // The orientation is forced before the popup opens, so the very first layout must already be
    // the wide one.
    screen->ForceScreenOrientation(ScreenOrientation::LandscapeLeft);
    AbstractPopup *popup = Open(ConfigOf(Gift, "first"));
    // Joins the names of the views that are showing. Two names would mean that both layouts are
    // visible at once.
    const auto shown = [&] {
        std::string names;
        for (const Transform *child : popup->GetTransform()->Children())
            names += child->GetComponent<CanvasView>()->IsShowing() ? child->Name() : "";
        return names;
    };
    EXPECT_EQ(shown(), "Wide");
    screen->ForceScreenOrientation(ScreenOrientation::Portrait);
    EXPECT_EQ(shown(), "Tall");
    popup->Close();
    // Turning the screen while the popup lies in the pool must not show a layout. The popup has to
    // catch up when it opens again, which the old pointer can see because the same object is used.
    screen->ForceScreenOrientation(ScreenOrientation::LandscapeLeft);
    EXPECT_EQ(shown(), "");
    Open(ConfigOf(Gift, "second"));
    EXPECT_EQ(shown(), "Wide");
}

TEST_F(PopupsTest, AnimatorStatesTellWhichPageIsSeen) {
    Write("pages", R"({"type": "AnimatorController", "states": [
        {"name": "Main", "behaviours": [{"type": "PopupAnimatorStateMessageBehaviour", "message": "#main"}]},
        {"name": "Info", "behaviours": [{"type": "PopupAnimatorStateMessageBehaviour", "message": "#info", "action": "Push"}]},
        {"name": "Stray", "behaviours": [{"type": "PopupAnimatorStateMessageBehaviour", "message": "#main", "action": "Pop"}]},
        {"name": "Back", "behaviours": [{"type": "PopupAnimatorStateMessageBehaviour", "action": "Pop"}]}],
        "#main": {"type": "PopupAnimatorState"}, "#info": {"type": "PopupAnimatorState"}})");
    const SceneObject *object = Instantiate(Load<SceneObject>("paged", R"({"type": "Template", "object": {
        "components": {"Animator": {"controller": "pages"}, "PopupAnimatorStateTracker": {}}}})"));
    // One frame lets the animator enter its first state, Main, which puts the first page in place.
    Step();
    std::vector<std::string> pages;
    // Info is pushed onto main. Stray wants to take away main, which is not on top, and is
    // ignored. Back names no page and takes whatever is on top: first info, then main. With
    // nothing left, it does no harm.
    for (const char *state : {"Info", "Stray", "Back", "Back", "Back"}) {
        object->GetComponent<Animator>()->Play(state);
        Step();
        const DataId *page = object->GetComponent<PopupAnimatorStateTracker>()->CurrentState();
        pages.push_back(page ? page->Name() : "none");
    }
    EXPECT_THAT(pages, ElementsAre("info", "info", "main", "none", "none"));
}

TEST_F(PopupsTest, AButtonWithStatesActsOnlyWhileItCanBeUsed) {
    const auto button = Instantiate(Load<SceneObject>("button", R"({"type": "Template", "object": {
        "components": {"Image": {}, "PopupButton": {
            "m_TextComponent": "Text", "m_BackgroundImageComponent": ".", "m_IconImageComponent": "Icon",
            "m_TextPositionReferenceWithIcon": "Icon", "m_TextPositionReferenceWithoutIcon": "Text",
            "m_States": [{"m_Name": "buy", "m_Text": "Buy {0}", "m_OnClick": [{"target": "Text", "call": "SetActive", "with": false}]}]}},
        "children": [{"name": "Text", "components": {"Label": {}}}, {"name": "Icon", "components": {"Image": {}}}]}})"))
                            ->GetComponent<PopupButton>();
    // The argument replaces {0} in the text of the state, which gives "Buy 3".
    button->SetState("buy", {"3"});
    // An unknown name is an error and leaves the state as it was, so the text and the action of
    // "buy" still count below.
    button->SetState("sell");
    EXPECT_THAT(TakeErrors(), ElementsAre("Could not find state by name sell"));
    // The button cannot be used yet, so the click does not run the action that would switch the
    // text off.
    button->HandleClick();
    EXPECT_TRUE(button->TextComponent()->Host()->IsActiveSelf());
    EXPECT_FALSE(button->IconImageComponent()->IsEnabled());
    button->SetInteractable(true);
    button->HandleClick();
    EXPECT_FALSE(button->TextComponent()->Host()->IsActiveSelf());
    EXPECT_EQ(button->TextComponent()->Text(), "Buy 3");
}

TEST_F(PopupsTest, TheOfflinePromptGoesWhenTheNetworkIsBack) {
    const SceneObject *strip = Instantiate(Load<SceneObject>("prompt", R"({"type": "Template", "object": {
        "components": {"ConnectionPromptValidator": {"display": "Strip"}}, "children": [{"name": "Strip", "active": false}]}})"))
                                   ->GetTransform()
                                   ->Find("Strip")
                                   ->Host();
    int timesBack = 0;
    Services::Event()->AddEventHandler<NetworkOnline>([&] { ++timesBack; });
    Services::Event()->Dispatch<NetworkOffline>();
    // The event is not taken at its word. A ping checks it first.
    EXPECT_EQ(connection->waiting.size(), 1);
    connection->Answer(false);
    Services::Event()->Dispatch<NetworkOffline>();
    // The strip is already shown, so being told again that the network is gone starts no second
    // ping.
    EXPECT_TRUE(strip->IsActiveSelf() && connection->waiting.empty());
    ConnectionChanged back;
    back.connected = true;
    Services::Event()->Dispatch(back);
    // Replies to the ping that the change has led to. The strip goes and the return of the network
    // is announced once.
    connection->Answer(true);
    EXPECT_FALSE(strip->IsActiveSelf());
    EXPECT_EQ(timesBack, 1);
}

TEST_F(GameTest, AMessageBehindAMessageKeepsItsConfigurationAndTheBackKey) {
    const ServiceRef<IPopupService> popups;
    // The handlers are not removed at the end of the test, so the list they write to must outlive
    // its body. A static list does, and needs to be cleared at the start.
    static std::vector<std::string> heard;
    heard.clear();
    const auto events = Services::Event();
    // Makes a handler that records the given word. Blockades of other types are ignored. The word
    // is copied, since the handler is called after this has returned.
    const auto countInput = [&](std::string word) {
        return [word](BlockadeEvent &event) {
            if (event.Contains(BlockadeType::Input))
                heard.push_back(word);
        };
    };
    events->AddEventHandler<StartBlockadeEvent>(countInput("block"));
    events->AddEventHandler<StopBlockadeEvent>(countInput("free"));
    events->AddEventHandler<PopupSkippedEvent>(
        [&](PopupSkippedEvent &event) { heard.push_back("skip " + event.PopupConfig->AnalyticsName); });
    events->AddEventHandler<PopupClosedEvent>(
        [&](PopupClosedEvent &event) { heard.push_back("close " + event.PopupConfig->AnalyticsName); });
    events->AddEventHandler<PopupClickEvent>([&](PopupClickEvent &event) { heard.push_back(event.Identifier); });
    // The first message is displayed, the second waits, and the third finds the place taken and is
    // skipped.
    for (const char *name : {"M1", "M2", "M3"}) {
        const auto message = BasicMessagePopupConfig::Trouble("ok");
        message->AnalyticsName = name;
        popups->SetNextPopup(message);
    }
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Next Popup is already set")));
    const auto pressAndWait = [&](int frames) {
        Input::PostKey(KeyCode::Escape, true);
        Input::PostKey(KeyCode::Escape, false);
        Step(frames);
    };
    Step(3);
    // This press comes after three frames, while the first message is still moving in, and must be
    // without effect.
    pressAndWait(30);
    ASSERT_TRUE(popups->CurrentPopup()) << "the key does nothing while it moves in";
    popups->CurrentPopup()->Close();
    Step(40);
    pressAndWait(2);
    // The second message is on its way out by now, so another press must not be reported or close
    // anything more.
    pressAndWait(20);
    // There is one "block" and one "free", so the input stays blocked while one message gives way
    // to the other. The second message closes under its own name.
    EXPECT_THAT(heard, ElementsAre("block", "skip M3", "close M1", "AndroidBackButtonClose", "free", "close M2"));
}

TEST_F(GameTest, ClearingCallsBackAlsoWhenThePlayerHasJustSaidYes) {
    const ServiceRef<IPopupService> popups;
    std::string calls;
    const auto message = BasicMessagePopupConfig::Trouble("ok");
    message->affirmativeActions = {[&] { calls += "yes "; }};
    popups->SetNextPopup(message);
    Step(30);
    popups->CurrentPopup()->Affirmative();
    // No frame lies between the answer and the clearing, so the message is still closing. The
    // answer must not be repeated, and the callback must not get lost.
    popups->ClearPopups([&] { calls += "cleared"; });
    Step(30);
    EXPECT_EQ(calls, "yes cleared");
}

TEST_F(GameTest, AQuestionForgetsTheWordsOfTheOneBefore) {
    const auto wordsOnButton = [&](std::string key) {
        const auto question = std::make_shared<BasicYesNoPopupConfig>();
        question->type = CanvasViewType::BASIC_YES_NO;
        question->affirmativeText = std::move(key);
        Services::Popup()->DisplayImmediate(question);
        // Lets the question finish moving in before it is read and closed. The same wait after
        // closing lets it return to the pool, from which the next question takes it.
        Step(30);
        AbstractPopup &popup = *Services::Popup()->GetPopupOfType(question->type);
        const std::string words = TextAt(popup, "Accept/Face/Caption");
        popup.Close();
        Step(30);
        return words;
    };
    const std::string own = wordsOnButton("");
    EXPECT_NE(wordsOnButton("ok"), own);
    // The first and the last question get the same key, so they have to show the same words,
    // although a different one was shown in between on the reused popup.
    EXPECT_EQ(wordsOnButton(""), own);
}

TEST_F(GameTest, APopupTakesNoTouchesWhileItComesOrGoes) {
    Services::Popup()->DisplayImmediate(BasicMessagePopupConfig::Trouble("ok"));
    Step(3);
    AbstractPopup &popup = *Services::Popup()->CurrentPopup();
    const Transform &button = *popup.GetTransform()->Find("Card/Buttons/Accept");
    // Finds out whether a touch in the middle of the button would reach it. With a camera the
    // place is converted to screen coordinates, and without one it is used as it is. The topmost
    // hit decides, so anything lying over the button makes the answer false. At least one object
    // has to be hit, because at(0) throws on an empty list.
    const auto hears = [&] {
        const Camera *camera = Canvas::Of(button)->WorldCamera();
        const Vector3 place = camera ? camera->WorldToScreenPoint(button.Position()) : button.Position();
        const std::vector<RaycastHit> hits = EventSystem::Current()->RaycastAll(place.XY());
        return EventSystem::FindHandler<IPointerClickHandler>(hits.at(0).object.Get()) == button.Host();
    };
    EXPECT_FALSE(hears());
    Step(20);
    EXPECT_TRUE(hears());
    popup.Close();
    Step(3);
    EXPECT_FALSE(hears());
}

// Tests a message with the game's own services and templates.
TEST_F(GameTest, AMessageComesAndGoesInAMoment) {
    const auto config = std::make_shared<BasicMessagePopupConfig>();
    config->title = "Sold out";
    config->affirmativeText = "Fine";
    int timesRead = 0;
    config->affirmativeActions.push_back([&] { ++timesRead; });
    const ServiceRef<IPopupService> popups;
    // The second round shows the same configuration on a popup that has been used before. Size,
    // texts and number of answers must come out as in the first.
    for (int time = 1; time <= 2; ++time) {
        ASSERT_TRUE(popups->DisplayImmediate(config));
        Step(2);
        const AbstractPopup *popup = popups->CurrentPopup();
        ASSERT_TRUE(popup);
        const Transform *card = popup->GetTransform()->Find("Card");
        // Fourteen frames after the request the card is still larger than its final size. Four
        // more bring it to exactly 1.
        Step(12);
        EXPECT_GT(card->LocalScale().x, 1) << "it swings a little beyond its size";
        Step(4);
        EXPECT_FLOAT_EQ(card->LocalScale().x, 1);
        EXPECT_TRUE(card->Find("Title")->Host()->IsActiveSelf());
        EXPECT_EQ(card->Find("Scroll/Page/Body")->GetComponent<Label>()->Text(), "");
        EXPECT_FALSE(card->Find("Close")->Host()->IsActiveSelf());

        card->Find("Buttons/Accept")->GetComponent<Button>()->Click();
        // After eight frames the popup is still on its way out, and three more finish it. The
        // answer must have been given once for this round by then.
        Step(8);
        EXPECT_TRUE(popup->Hiding());
        Step(3);
        EXPECT_EQ(timesRead, time);
        EXPECT_FALSE(popups->Showing() || popup->Host()->IsActiveSelf());
    }

    ASSERT_TRUE(popups->DisplayImmediate(config));
    // Waits longer than the 18 frames of the entrance, because the key has no effect while the
    // message moves in.
    Step(20);
    Hostside::Input::PostKey(KeyCode::Escape, true);
    Step(12);
    EXPECT_FALSE(popups->Showing());
    EXPECT_EQ(timesRead, 2) << "going back is no answer";
}

}
