#include "Game/Achievements/BaseAchievementTracking.h"
#include "Game/Invites/IInviteFlowModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

// Tells analytics how many invited friends count towards the player's current tier, and how many it requires.
class InviteFlowTracking final : public BaseAchievementTracking {
public:
    std::string GetEventId(const IAchievementModel &) const override { return "InviteFlow"; }

    int32_t GetRequiredQuantity(const IAchievementModel &model) const override {
        const auto invites = dynamic_cast<const IInviteFlowModel *>(&model);
        return invites ? invites->GetTierInvitesReq(invites->CurrentTier()) : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(const IAchievementModel &model) const override {
        const auto invites = dynamic_cast<const IInviteFlowModel *>(&model);
        return invites ? invites->FulfilledInvites() : 0;
    }
    // Reports each tier as a task of its own.
    std::optional<std::string> GetTaskId(const IAchievementModel &model) const override {
        const auto invites = dynamic_cast<const IInviteFlowModel *>(&model);
        return invites ? std::optional(ToText(invites->CurrentTier())) : std::nullopt;
    }

    static void Describe(TypeDescription<InviteFlowTracking> type) { type.Base<BaseAchievementTracking>(); }
};
DESCRIBED_TYPE(InviteFlowTracking, "Tarrowby.InviteFlowTracking")

}
