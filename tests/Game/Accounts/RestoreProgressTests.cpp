/*
 * Takes the restore-progress popup through the ways an attempt can end, and checks the text told
 * to the player, the errors logged and that the popup closes. A wrapper around the game's popup
 * service counts the requests and shows a plain message instead, or reports a skip. The tests
 * imitate the results of a sign-in by dispatching its events, so no account is needed. Each case
 * gets a newly built service, because the popup is requested only once in a launch.
 */
#include "Game/Accounts/RestoreProgressService.h"
#include "Game/Events/AccountEvents.h"
#include "Game/GameFixture.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/UI/Text/ITranslationService.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

// Shows a plain message instead of any popup or, if skips is set, reports the popup as skipped.
struct PopupsWithAMessage : IPopupService {
    bool DisplayImmediate(const std::shared_ptr<PopupConfig> &config) override {
        ++requests;
        if (skips) {
            // The event goes out before this call returns, so the caller hears of the skip while
            // it is still asking for the popup.
            Services::Event()->Dispatch(PopupSkippedEvent(config));
            return true;
        }
        const auto message = BasicMessagePopupConfig::Trouble("connect");
        // The message takes over the close actions, so closing it has the effect that closing the
        // requested popup would have had.
        message->closeActions = config->closeActions;
        return real.DisplayImmediate(message);
    }
    bool Showing() const override { return real.Showing(); }
    AbstractPopup *CurrentPopup() const override { return real.CurrentPopup(); }
    std::shared_ptr<PopupConfig> CurrentPopupConfig() const override { return real.CurrentPopupConfig(); }
    void SetNextPopup(const std::shared_ptr<PopupConfig> &) override {}
    std::shared_ptr<PopupConfig> NextPopup() const override { return nullptr; }
    void ClearNextPopup() override {}
    bool HasPopupConfigTypeOnStack(int32_t) const override { return false; }
    AbstractPopup *GetPopupOfType(int32_t) const override { return nullptr; }
    void ClearPopups(Action) override {}
    void SetPopupOverrideGroupAndPreWarm(PopupOverrideGroup *) override {}

    // Looked up while the wrapper is being built, before the fixture binds it as the popup
    // service. Looked up later, it would be the wrapper itself, and the calls would forward to
    // themselves without end.
    IPopupService &real = *Services::Popup();
    bool skips = false;
    int32_t requests = 0;
};

struct RestoreProgressTest : GameTest {
    RestoreProgressTest() { Services::Container().BindInstance<IPopupService>(popups); }
    // Replaces the game's service by a new one, as a new launch does. If both existed, both would answer the same
    // events.
    static RestoreProgressService &FreshService() {
        RestoreProgressService *service = ServiceRef<RestoreProgressService>().Get();
        // The new service is built in the storage of the old one, so the container's pointer to it
        // stays valid.
        std::destroy_at(service);
        return *std::construct_at(service);
    }
    const std::shared_ptr<PopupsWithAMessage> popups = std::make_shared<PopupsWithAMessage>();
};

}

TEST_F(RestoreProgressTest, EveryAttemptEndsWithItsMessage) {
    const auto events = Services::Event();
    const auto link = [&](bool success) {
        AuthLinkResultEvent result;
        result.Success = success;
        events->Dispatch(result);
    };
    // A successful link alone does not finish an attempt; the service also waits for the player's
    // new state. The level must be set before the event that announces it.
    const auto bringState = [&](int32_t level) {
        link(true);
        Player().SetUnlockedLevel(level);
        events->Dispatch<FinishUserStateChangeEvent>();
    };
    struct Case {
        std::function<void()> attempt;
        std::string_view message;
        size_t errors = 0;
    };
    // The order matters, since the player keeps the level of the last case. A link with no state
    // after it ends as a failure with one error. Level 1 brings only the success message, while
    // level 5 counts as retrieved progress.
    const Case cases[] = {
        {[&] { events->Dispatch<ContinueAsGuest>(); }, ""},
        {[&] { link(false); }, "sign_in_fail_description"},
        {[&] { events->Dispatch<AuthAlreadyLinkToAnotherPlayerEvent>(); }, "sign_in_fail_description", 1},
        {[&] { link(true); }, "sign_in_fail_description", 1},
        {[&] { bringState(1); }, "sign_in_success_description"},
        {[&] { bringState(5); }, "progress_retrieved"}};
    std::string told;
    const Connection telling = events->AddEventHandler<RestoreProgressPopupFloatUpText>(
        [&](RestoreProgressPopupFloatUpText &event) { told += event.Text; });
    for (const auto &[attempt, message, errors] : cases) {
        SCOPED_TRACE(message);
        RestoreProgressService &service = FreshService();
        service.ShowPopup();
        Step(60);
        EXPECT_TRUE(service.isShowing);
        attempt();
        // These are seven seconds of game time, enough for the case in which the state never
        // arrives to give up.
        Step(70, TimeSpan::FromSeconds(0.1));
        EXPECT_FALSE(service.isShowing || popups->Showing());
        EXPECT_EQ(std::exchange(told, ""), message.empty() ? "" : Services::Translation()->Translate(message));
        // Taking the errors also empties them, so each case counts its own.
        EXPECT_EQ(TakeErrors().size(), errors);
        // The second call must not reach the popup service: the count stays at 1 and is set back
        // for the next case.
        service.ShowPopup();
        EXPECT_EQ(std::exchange(popups->requests, 0), 1) << "Once in a launch";
    }
    // Level 5 from the last case remains, so even a new service has nothing to offer.
    EXPECT_FALSE(FreshService().Active()) << "He has progress now";
    // The handler refers to a local text and must be gone before the test returns.
    events->RemoveEventHandler<RestoreProgressPopupFloatUpText>(telling);
}

TEST_F(RestoreProgressTest, ASkippedPopupDoesNotHoldTheLaunchUp) {
    popups->skips = true;
    RestoreProgressService &service = FreshService();
    service.ShowPopup();
    EXPECT_EQ(popups->requests, 1);
    // No frame is stepped in between, so the skip must have been handled by the time ShowPopup
    // returns.
    EXPECT_FALSE(service.isShowing);
}

}
