#include "Game/GameFixture.h"

#include "Game/Accounts/FacebookSessionExpiredPopup.h"
#include "Game/Accounts/SocialShareUtil.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Launch/PrivacyPolicyPopup.h"

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "ComplianceSdk/IComplianceService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/EnvironmentData.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Social/FacebookService.h"
#include "Hostside/Window/Input.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace Tarrowby {

namespace {

using Kelvane::ComplianceSdk::IComplianceService;

// Only the two privacy policy calls are scripted here. The rest return empty values or do nothing,
// apart from ComplianceState, so a flow that needs them can't be tested with this type as it is.
struct ScriptedCompliance : IComplianceService {
    using StatePtr = Kelvane::ComplianceSdk::StatePtr;
    template <typename T>
    using Future = Kelvane::CommonSdk::FuturePtr<T>;
    using StatusFuture = Future<Kelvane::ComplianceSdk::PrivacyPolicyStatus>;

    StatePtr ComplianceState() override { return std::make_shared<Kelvane::ComplianceSdk::ComplianceState>(); }
    Future<StatePtr> RefreshComplianceStatus() override { return {}; }
    Future<StatePtr> SetComplianceStatus(Kelvane::ComplianceSdk::ComplianceOption,
                                         Kelvane::ComplianceSdk::ComplianceStatus) override {
        return {};
    }
    Future<bool> ShowAgeGate() override { return {}; }
    StatePtr SetAge(int32_t) override { return {}; }
    void SetIdentifier(Kelvane::ComplianceSdk::IdentifierType, const std::optional<std::string> &) override {}
    void Reset() override {}
    Future<int64_t> GetServerUtcEpochTime() override { return {}; }
    Future<std::vector<Dictionary>> GetGeolocationRestrictions() override { return {}; }

    StatusFuture GetPrivacyPolicyStatus() override { return Answer(answers); }
    // hasAccepted must be set before Answer is called, since Answer copies it at that moment. With
    // records true the reply reports true. With records false the flag goes back to false and the
    // reply fails.
    StatusFuture MarkReadPrivacyPolicy() override {
        hasAccepted = records;
        return Answer(records);
    }
    // The job takes copies of both flags, so a test can change them later without altering an
    // answer that was already asked for. The failure is thrown inside the job and not while the
    // job is being handed over.
    StatusFuture Answer(bool succeeds) const {
        return Kelvane::CommonSdk::HostCommonService::Service().Executor()->Execute([succeeds, is = hasAccepted] {
            if (!succeeds)
                throw TimeoutError("silent");
            return Kelvane::ComplianceSdk::PrivacyPolicyStatus{is, "1"};
        });
    }

    // Decides whether a query for the status succeeds. It has no effect on sending an acceptance,
    // which depends on records.
    bool answers = true;
    bool records = true;
    bool hasAccepted = false;
};

// One object plays both the social network and the connection, so a test can bind the same
// instance to two interfaces and steer both through its fields.
struct ScriptedNetwork : Norvex::InertFacebookService, Norvex::IConnectionService {
    // The login doesn't end by itself: the callback is kept until the test calls endLogin with the
    // outcome. A second login replaces the callback of the first.
    void LoginWithReadPermissions(Callback callback, std::optional<Names>) override {
        ++logins;
        endLogin = callback;
    }
    // Each post is noted as the receiver and the link with a space between them. The share's
    // callback is dropped, so nothing that waits for it goes on.
    void FeedShare(const FeedPost &post, ShareCallback) override { posts.push_back(post.toId + " " + post.link); }
    bool Connected() const override { return isOnline; }
    // The answer comes within the call, so no frames have to pass before a caller knows whether
    // there is a network.
    void Ping(StatusCallback callback) override { callback(isOnline); }

    bool isOnline = true;
    int logins = 0;
    Delegate<void(bool)> endLogin;
    std::vector<std::string> posts;
};

class SmallPopupsTest : public GameTest {
protected:
    SmallPopupsTest() { services.BindInstance<IComplianceService>(compliance); }

    // Starts the check and gives it 60 frames. The routine is returned so that the caller can tell
    // a check that has ended from one that still waits for the player.
    Routine CheckPolicy() {
        const Routine check = PrivacyPolicyPopup::ShowPrivacyPopupIfNeeded();
        Norvex::Services::Async()->StartRoutine(check);
        Step(60);
        return check;
    }

    Norvex::Services &services = Norvex::Services::Container();
    const std::shared_ptr<ScriptedCompliance> compliance = std::make_shared<ScriptedCompliance>();
};

}

TEST_F(SmallPopupsTest, TheLaunchWaitsForThePolicyAndSendsALostAcceptanceAgain) {
    // When the status can't be fetched, the check ends without waiting for an answer, so a silent
    // service doesn't block the launch.
    compliance->answers = false;
    EXPECT_TRUE(CheckPolicy().IsOver());

    compliance->answers = true;
    compliance->records = false;
    const Routine check = CheckPolicy();
    // Escape must not get the player past the policy: the routine is still open 30 frames later
    // and ends only after the popup is answered.
    Input::PostKey(KeyCode::Escape, true);
    Step(30);
    EXPECT_FALSE(check.IsOver());
    Answer(CanvasViewType::PRIVACY_POLICY);
    Step(10);
    EXPECT_TRUE(check.IsOver());
    // The acceptance couldn't be recorded, but the launch goes on. One error is logged and the
    // player's data keeps the acceptance for the next check.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Failed to record privacy policy acceptance")));
    EXPECT_TRUE(Player().PrivacyPolicyAffirmed());

    // Nobody answers a popup in this round, so the check can only end by sending the kept
    // acceptance. Once the service has it, the player's own note is cleared.
    compliance->records = true;
    EXPECT_TRUE(CheckPolicy().IsOver());
    EXPECT_TRUE(compliance->hasAccepted);
    EXPECT_FALSE(Player().PrivacyPolicyAffirmed());
}

TEST_F(SmallPopupsTest, OnlyAYesIsConsent) {
    // The refusal comes first because the player's data lasts through the loop. After a yes, the
    // step would already be complete and a refusal could no longer be told apart.
    for (const bool accepts : {false, true}) {
        Norvex::Services::Popup()->SetNextPopup(std::make_shared<GDPRPopupConfig>());
        Answer(CanvasViewType::GDPR, accepts);
        EXPECT_EQ(Player().Tutorials().HasCompleted("gdprAccepted"), accepts);
    }
}

TEST_F(SmallPopupsTest, SharesALevelOnlyAfterALogin) {
    const auto network = std::make_shared<ScriptedNetwork>();
    services.BindInstance<Norvex::IFacebookService>(network);
    Norvex::ServiceRef<Norvex::EnvironmentData>()->openGraph.url = "https://example.org/{0}";
    // A reference into the live configuration, so each assignment below changes what the next
    // Share sees. While it is false, not even a login is started.
    bool &isOffered = Norvex::Services::Config()->Get<SmallFeatureConfig>()->facebookConnectEnabled;
    isOffered = false;
    SocialShareUtil::Share("won", "robin", {}, {});
    EXPECT_EQ(network->logins, 0);

    isOffered = true;
    Play();
    const Dictionary data;
    data.Set("stars", 3);
    // The refused login comes first and must leave no post. Only the second round adds one, which
    // is why exactly one is expected at the end.
    for (const bool logsIn : {false, true}) {
        SocialShareUtil::Share("won", "robin", data, {});
        network->endLogin(logsIn);
    }
    // The {0} in the address becomes "won" and the dictionary becomes the query. Only stars was
    // set above; level_num and ep_num are added on the way.
    EXPECT_THAT(network->posts, ElementsAre("robin https://example.org/won?stars=3&level_num=1&ep_num=1"));
}

TEST_F(SmallPopupsTest, ConnectsOnceAtATimeAndTellsOfAMissingNetwork) {
    const auto network = std::make_shared<ScriptedNetwork>();
    services.BindInstance<Norvex::IFacebookService>(network);
    services.BindInstance<Norvex::IConnectionService>(network);
    Norvex::Services::Popup()->SetNextPopup(std::make_shared<FacebookSessionExpiredPopupConfig>());
    Step(60);
    auto &popup = dynamic_cast<FacebookSessionExpiredPopup &>(*Norvex::Services::Popup()->CurrentPopup());
    popup.OnConnectButtonClicked();
    // The first login is still open because endLogin is never called, so the second click must not
    // start another one.
    popup.OnConnectButtonClicked();
    EXPECT_EQ(network->logins, 1);

    // The failure event ends the open attempt, so that the next click counts again, this time
    // without a network.
    Norvex::Services::Event()->Dispatch<Norvex::LoginFailureEvent>();
    network->isOnline = false;
    popup.OnConnectButtonClicked();
    std::string tracked;
    // The handler has to be in place before the popup closes, or the display of the message could
    // be missed.
    Norvex::Services::Event()->AddEventHandler<Norvex::PopupDisplayedEvent>(
        [&](Norvex::PopupDisplayedEvent &event) { tracked = event.Category + "/" + event.State; });
    popup.Close();
    Await(CanvasViewType::BASIC_MESSAGE);
    EXPECT_EQ(tracked, "dynamic_title_uhoh/network_unavailable_body");
}

}
