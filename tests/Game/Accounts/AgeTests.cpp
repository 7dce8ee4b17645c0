/*
 * Checks what the game does when the player turns out to be under age, and when the consent prompt
 * appears. The first test binds recording services in place of the inboxes and notifications; they
 * write to one shared list, so the order across services can be compared. The second test switches
 * the region through LC_ALL and watches both the phone's sheet and the consent passed to ad
 * mediation. The fixture puts the environment back afterwards.
 */
#include "Game/GameFixture.h"

#include "Game/Accounts/Age/AgeGateService.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Inbox/FakeInbox.h"
#include "Game/Notifications/NullNotificationService.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Native/AdMediation.h"
#include "Engine/Native/KvUsercentrics.h"
#include "StandIns/Phone/PhoneSheet.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Tarrowby {

namespace {

// Shared by the recorders below and not tied to a fixture, so a test must clear it before use.
std::vector<std::string> calls;

struct OlderInbox : FakeInbox {
    void GetLocalMessages() override { calls.push_back("local"); }
    void GetRemoteMessages() override { calls.push_back("remote"); }
};

struct WhatAgeConcerns : Target, IInboxV3Manager, NullNotificationService {
    void GetLocalMessages() override { calls.push_back("local"); }
    void GetRemoteMessages() override { calls.push_back("remote"); }
    int32_t InboxSize() const override { return 0; }
    int32_t UnreadMessageCount() const override { return 0; }
    bool HasMessage(std::string_view) const override { return false; }
    void Unregister() override { calls.push_back("unregister"); }
    // Notes repeated calls once, since drawing the avatar anew calls this, too.
    void OnProfileEdited() {
        if (calls.empty() || calls.back() != "profile")
            calls.push_back("profile");
    }
};

class AgeTest : public GameTest {
protected:
    // The environment belongs to the whole process. A variable that was not set is removed again,
    // since an empty one would not be the same.
    ~AgeTest() override { locale ? setenv("LC_ALL", locale->c_str(), true) : unsetenv("LC_ALL"); }

    // Copies the text, because a later setenv may invalidate the pointer from getenv.
    const std::optional<std::string> locale =
        getenv("LC_ALL") ? std::optional<std::string>(getenv("LC_ALL")) : std::nullopt;
};

}

TEST_F(AgeTest, TurningUnderAgeTakesAwayWhatIsForAdultsOnce) {
    Norvex::Services &services = Norvex::Services::Container();
    calls.clear();
    const auto concerned = std::make_shared<WhatAgeConcerns>();
    services.BindInstance<IInboxManager>(std::make_shared<OlderInbox>());
    services.BindInstance<IInboxV3Manager>(concerned);
    services.BindInstance<INotificationService>(concerned);
    Norvex::Services::Event()->AddEventHandler<PlayerProfileDisplayEdited>(concerned.get(),
                                                                           &WhatAgeConcerns::OnProfileEdited);
    EXPECT_TRUE(IAgeGateService::IsGranted(AgePermission::SocialNetworks));

    // Two ages in a row, but the list expected below holds the calls of a single change. A second
    // reaction to 8 would lengthen it.
    for (const int32_t age : {15, 8})
        Kelvane::ComplianceSdk::ComplianceService::Service()->SetAge(age);
    EXPECT_THAT(calls, ElementsAre("local", "remote", "local", "remote", "unregister", "profile"));
    EXPECT_FALSE(IAgeGateService::IsGranted(AgePermission::SocialNetworks));

    // With the gate switched off the permission is granted, although the player is still under age
    // at this point.
    AgeGateService::Config off{.enable = false};
    EXPECT_TRUE(AgeGateService(off).UnderAgePermission(AgePermission::SocialNetworks));

    AgeGateService::Service()->Reset();
    EXPECT_FALSE(IAgeGateService::IsKnownToBeUnderAge());
}

TEST_F(AgeTest, ConsentIsAskedOnlyInItsRegionAndOneRefusalRefusesAll) {
    using Norvex::KvUsercentrics;
    using StandIns::PhoneSheet;
    const std::optional<bool> &consent = Norvex::AdMediation::Current().hasUserConsent;
    setenv("LC_ALL", "en_US", true);
    KvUsercentrics::InitAndShowFirstPrompt("", false);
    KvUsercentrics::ShowSettings();
    EXPECT_THAT(PhoneSheet::Shown(), IsEmpty());
    // Outside the region the consent stays unset, which is different from a refusal.
    EXPECT_EQ(consent, std::nullopt);

    setenv("LC_ALL", "en_IE", true);
    KvUsercentrics::InitAndShowFirstPrompt("", true);
    EXPECT_THAT(PhoneSheet::Shown(), IsEmpty());
    // Here no sheet appears either, but the consent is now an explicit false.
    EXPECT_EQ(consent, false);

    // The rounds build on each other: consent is still false after the first and turns true only
    // after the second, so the first saved choice must last until the sheet opens again.
    for (const auto &[choice, expected] : {std::pair("Adverts: refused", false), {"Measurement: refused", true}}) {
        KvUsercentrics::ShowSettings();
        EXPECT_TRUE(PhoneSheet::Choose(choice) && PhoneSheet::Choose("Save"));
        EXPECT_EQ(consent, expected) << choice;
    }
}

}
