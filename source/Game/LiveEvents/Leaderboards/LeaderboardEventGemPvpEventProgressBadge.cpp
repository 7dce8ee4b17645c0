/*
 * Puts the score a win could add, and a picture from the model, on an event's badge, and tells the
 * base class whether the event is worth playing. Both the number and that answer come from
 * PotentialScore, so they agree while the model stays the same.
 */
#include "Game/EventKit/Badges/RankingProgressBadge.h"
#include "Game/EventKit/Coordinators/IProgressCoordinatorComponent.h"
#include "Game/LiveEvents/Leaderboards/ILeaderboardModels.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::IEventModel;

// Shows what a win of the level would add to the player's score.
class LeaderboardEventGemPvpEventProgressBadge final : public RankingProgressBadge {
public:
    void Refresh() override {
        const auto *ranking = ModelAs<ILeaderboardEventGemPvpModel>();
        // A model of another type leaves the label and the picture as they were.
        if (!ranking)
            return;
        scoreLabel->SetText(ToText(PotentialScore(*ranking)));
        if (Sprite *sprite = ranking->ProgressSprite())
            progressImage->SetSprite(sprite);
    }

    static void Describe(TypeDescription<LeaderboardEventGemPvpEventProgressBadge> type) {
        using Self = LeaderboardEventGemPvpEventProgressBadge;
        type.Base<BaseEventProgressBadge>().Fields<&Self::scoreLabel, &Self::progressImage>();
    }

protected:
    // A model of another type or without a layer gives false. In PROGRESS with time left, a gain
    // of 5 gives true and a gain of 0 false.
    bool IsWorthPlaying(IEventModel &model) const override {
        const auto *ranking = dynamic_cast<const ILeaderboardEventGemPvpModel *>(&model);
        const auto *layer = Norvex::IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(&model);
        return ranking && layer && layer->CurrentState() == Norvex::PlayerFacingStates::PROGRESS &&
               model.TimeLeft() > 0 && PotentialScore(*ranking) > 0;
    }

private:
    // A missing coordinator counts as a gain of 0.
    static int32_t PotentialScore(const ILeaderboardEventGemPvpModel &ranking) {
        const IProgressCoordinatorComponent *coordinator = ranking.TryGetLeaderboardProgressCoordinatorComponent();
        return coordinator ? coordinator->PotentialScoreDelta() : 0;
    }

    Ref<Label> scoreLabel;
    Ref<Image> progressImage;
};
DESCRIBED_TYPE(LeaderboardEventGemPvpEventProgressBadge, "Tarrowby.LeaderboardEventGemPvpEventProgressBadge")

}
