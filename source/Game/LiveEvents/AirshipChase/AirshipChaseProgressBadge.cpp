/*
 * Decides whether a level badge may announce that a win moves the player's airship on. The hooks
 * for the slider before a level and for the lose screen ask the same question, so the two screens
 * agree. The answer is yes while the event is in its PROGRESS state and a win at the current
 * attempt would score; a model without a state layer gives no.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/LiveEvents/AirshipChase/AirshipChaseGemPvpModel.h"
#include "Game/LiveEvents/AirshipChase/AirshipChasePVPModel.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Marks a level whose win moves the player's airship on.
class AirshipChaseProgressBadge final : public BaseEventProgressBadge {
public:
    static void Describe(TypeDescription<AirshipChaseProgressBadge> type) { type.Base<BaseEventProgressBadge>(); }

protected:
    bool CanShowContextPreGameSlider(IEventModel &model) override { return FliesOnWithWin(model); }
    bool CanShowLoseProgress(IEventModel &model) override { return FliesOnWithWin(model); }

private:
    static bool FliesOnWithWin(IEventModel &model) {
        const auto *layer = IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(&model);
        return layer && layer->CurrentState() == PlayerFacingStates::PROGRESS && Counts(model);
    }
    // Whether a win at the current attempt scores: in a day race, attempts after the first may earn nothing.
    static bool Counts(const IEventModel &model) {
        // A night race needs just the coordinator's consent, while a day race also needs a gain:
        // with a potential delta of 0 the badge shows at night but not by day. Without a
        // coordinator nothing counts.
        if (const auto *race = dynamic_cast<const AirshipChaseGemPvpModel *>(&model)) {
            const auto *coordinators = race->GetComponent<ProgressCoordinatorSelectorComponent>();
            const auto *wins = coordinators
                                   ? coordinators->TryGetProgressCoordinatorComponent(race->ProgressCoordinatorId())
                                   : nullptr;
            return wins && wins->CanMakeProgressOnLevelWin() &&
                   (race->RunType() == AirshipChaseRunType::Night || wins->PotentialScoreDelta() > 0);
        }
        const auto *race = dynamic_cast<const AirshipChasePVPModel *>(&model);
        // Required as an argument of the trophy lookup, but its content plays no part in the
        // answer.
        std::string crownType;
        return race && race->CanMakeProgressOnLevelWin() &&
               race->GetNumTrophiesForAttempt(race->CurrentAttempt(), race->CurrentLevelDifficulty(), crownType) > 0;
    }
};
DESCRIBED_TYPE(AirshipChaseProgressBadge, "Tarrowby.AirshipChaseProgressBadge")

}
