/*
 * Records the start and update events of the invite track as short texts in one list, so that one
 * comparison covers both their contents and their order. Progress is moved with the debug methods,
 * without real friends.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Achievements/BaseAchievementTracking.h"
#include "Game/Invites/InviteFlowModel.h"

#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

TEST_F(DeviceTest, AnalyticsHearWhichTierInvitedFriendsFill) {
    PlayOn("phone", 27);
    std::vector<std::string> told;
    const auto note = [&](const AchievementStartEvent &event, const std::string &task) {
        told.push_back(Format("{0} {1} {2}/{3} {4}%", event.EventId, task, *event.TaskCurrentQuantity,
                              *event.TaskRequiredQuantity, *event.CompletionRate));
    };
    Norvex::Services::Event()->AddEventHandler<AchievementStartEvent>(
        [&](AchievementStartEvent &event) { note(event, "begins"); });
    Norvex::Services::Event()->AddEventHandler<AchievementUpdateEvent>(
        [&](AchievementUpdateEvent &event) { note(event, *event.TaskId); });

    auto &track = *Norvex::ServiceRef<IAchievementModelManager>()->GetFirst<InviteFlowModel>();
    // Moves on to the second tier, which needs two friends. The one invite that is added below is
    // therefore told as 1/2, or 50%.
    track.DebugIncreaseTier();
    track.MarkWelcomePopupSeen();
    track.TrackProgress();
    track.DebugIncreaseFulfilledInvites();
    track.TrackProgress();
    EXPECT_THAT(told, testing::ElementsAre("InviteFlow begins 0/2 0%", "InviteFlow 2 1/2 50%"));
}

}
}
