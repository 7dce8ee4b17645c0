#pragma once

#include "Hostside/StageFixture.h"
#include "StandIns/Backend/TestBackend.h"

#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Accounts/SignIn/AuthInitializer.h"
#include "Game/Accounts/SignIn/WhichProgress.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Player/User.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "GameServices/Client.h"
#include "Hostside/Device/Folders.h"
#include "StandIns/Backend/Accounts/Tokens.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Phone/OwnersAge.h"

namespace Tarrowby {

// The whole game on any number of devices, one at a time, against one backend with the game's seed. Each device has a
// data folder and a phone of its own.
class DeviceTest : public StageTest {
protected:
    using Texts = std::vector<std::string>;

    DeviceTest() { std::filesystem::remove_all(devices); }
    ~DeviceTest() override {
        Close();
        std::filesystem::remove_all(devices);
        // Drops the base class's copies of the errors, which are also in "errors".
        TakeErrors();
        EXPECT_THAT(errors, testing::IsEmpty());
    }

    // Ends the running game, and starts it on this device. Returns when all services are ready.
    void Start(std::string_view device, const Action &beforeLaunch = {}) {
        Close();
        Folders::SetRoot(devices / device);
        Console::AddHandler([this](const ConsoleEntry &entry) {
            EXPECT_THAT(entry.text, testing::Not(testing::HasSubstr("eyJ")));
            if (entry.kind != ConsoleKind::Log && entry.kind != ConsoleKind::Warning)
                errors.push_back(entry.text);
        });
        StandIns::OwnersAge::Share(StandIns::OwnersAge::Adult);
        beforeLaunch();
        Stage::Current().SetSceneOrder({"Start"});
        Stage::Current().LoadScene(0);
        const auto isReady = std::make_shared<bool>(false);
        Norvex::RootProjectContext::OnAppInitialized().Add([isReady] { *isReady = true; });
        StepUntil([&] { return *isReady; });
        Hear<PlayerChanging, PlayerIdChanged, PlayerIdNotChanged, AuthAlreadyLinkToAnotherPlayerEvent,
             SocialConnectEnd>();
        Norvex::Services::Event()->AddEventHandler<AuthLinkResultEvent>(
            [this](AuthLinkResultEvent &event) { heard.push_back(event.Success ? "linked" : "not linked"); });
    }
    // Starts the game, and waits until the player is signed in and has gone up to that level at the backend. Returns
    // the player's id.
    std::string PlayOn(std::string_view device, int32_t level = 1) {
        Start(device);
        StepUntil([&] { return IsSignedIn(); });
        Player().SetUnlockedLevel(level);
        Player().ApplyChanges();
        StepUntil([&] { return LevelAtBackend(PlayerId()) >= level; });
        Step(20, frame);
        return PlayerId();
    }
    void Close() {
        Stage::Current().Quit();
        ResetProcessState();
    }

    // Runs the game until isOver() returns true, and fails after some ten minutes of game time. After the first 20
    // seconds, the frames become longer.
    void StepUntil(const std::function<bool()> &isOver) {
        for (int count = 0; count < 800 && !isOver(); ++count)
            Step(1, count < 200 ? frame : TimeSpan::FromSeconds(1));
        EXPECT_TRUE(isOver());
    }
    template <typename... Event>
    void Hear() {
        (Norvex::Services::Event()->AddEventHandler<Event>([this] { heard.emplace_back(NameOfEvent<Event>()); }), ...);
    }
    // Waits for the event SocialConnectEnd, and returns what `heard` has gathered. If a popup asks which saved progress
    // to keep, isAgreed is the answer.
    Texts Outcome(bool isAgreed = true) {
        StepUntil([&] {
            AnswerWhichProgress(isAgreed);
            return !heard.empty() && heard.back() == "SocialConnectEnd";
        });
        Step(5, frame);
        return std::exchange(heard, {});
    }

    static void AnswerWhichProgress(bool isAgreed) {
        Norvex::AbstractPopup *const popup = Norvex::Services::Popup()->CurrentPopup();
        if (popup && std::dynamic_pointer_cast<WhichProgressPopupConfig>(popup->Config()))
            isAgreed ? popup->Affirmative() : popup->Close();
    }

    Kelvane::AuthSdk::CredentialsPtr NetworkAccount(std::string_view account) const {
        return std::make_shared<Kelvane::AuthSdk::FacebookClassicCredentials>(TokenFor("facebook", account), account);
    }
    std::string TokenFor(std::string_view provider, std::string_view account) const {
        return StandIns::ProviderToken(provider, account, clock.UtcNow() + TimeSpan::FromDays(1));
    }
    int32_t LevelAtBackend(const std::string &playerId) {
        const Dictionary tree = backend.Steer<StandIns::PlayerStates>()->SocialTree("pid" + playerId);
        return tree && tree.Has("unlockedLevel") ? Convert<int32_t>(tree["unlockedLevel"]) : 0;
    }

    static AuthInitializer &Account() { return *Norvex::ServiceRef<AuthInitializer>(); }
    static User &Player() { return *Norvex::ServiceRef<User>(); }
    static std::string PlayerId() { return PlayerInfoHelper::PlayerInfo()->PlayerId(); }
    static bool IsSignedIn() {
        const auto player = PlayerInfoHelper::PlayerInfo();
        return player && player->Authenticated() && Player().SocialId() == "pid" + player->PlayerId();
    }

    const TimeSpan frame = TimeSpan::FromMilliseconds(100);
    const std::filesystem::path devices = std::filesystem::path(testing::TempDir()) / "Devices";
    TestBackend backend{"content/backend"};
    Texts heard;
    Texts errors;

private:
    template <typename Event>
    static std::string NameOfEvent() {
        const std::string name = Type::Of<Event>().FullName();
        return name.substr(name.find_last_of(".:") + 1);
    }
};

}
