/*
 * Names the events about boosters and powers, from the choice before a level to their use on the
 * board. The power events that the header takes over from BoardPowers with using-declarations are
 * not Tarrowby types, and so have no line here.
 */
#include "Game/Events/BoosterEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Each class needs its own line, even if it only extends another event.
// PreGameBoosterUseStartEvent adds a quantity to BoosterUseStartEvent and is named separately, so
// a handler that wants both must listen for both.
DESCRIBED_TYPE(BoosterInputEnableEvent, "Tarrowby.BoosterInputEnableEvent")
DESCRIBED_TYPE(BoosterUseCanceledEvent, "Tarrowby.BoosterUseCanceledEvent")
DESCRIBED_TYPE(BoosterUseStartEvent, "Tarrowby.BoosterUseStartEvent")
DESCRIBED_TYPE(BoosterUseCompletedEvent, "Tarrowby.BoosterUseCompletedEvent")
DESCRIBED_TYPE(OvenMittFirstTileSelected, "Tarrowby.OvenMittFirstTileSelected")
DESCRIBED_TYPE(OvenMittSecondTileSelected, "Tarrowby.OvenMittSecondTileSelected")
DESCRIBED_TYPE(BoosterSuggested, "Tarrowby.BoosterSuggested")
DESCRIBED_TYPE(BoosterCancelSuggestion, "Tarrowby.BoosterCancelSuggestion")
DESCRIBED_TYPE(PowerUpEvent, "Tarrowby.PowerUpEvent")
DESCRIBED_TYPE(EnableUnlimitedBooster, "Tarrowby.EnableUnlimitedBooster")
DESCRIBED_TYPE(PreGameBoosterSelected, "Tarrowby.PreGameBoosterSelected")
DESCRIBED_TYPE(AddBoosterToBoard, "Tarrowby.AddBoosterToBoard")
DESCRIBED_TYPE(PreGameBoosterUseStartEvent, "Tarrowby.PreGameBoosterUseStartEvent")
DESCRIBED_TYPE(PreGameBoostersFlowComplete, "Tarrowby.PreGameBoostersFlowComplete")
DESCRIBED_TYPE(PowerChangeInputEvent, "Tarrowby.PowerChangeInputEvent")
DESCRIBED_TYPE(ResolveEndReplacement, "Tarrowby.ResolveEndReplacement")
DESCRIBED_TYPE(AllBoostersAdded, "Tarrowby.AllBoostersAdded")
DESCRIBED_TYPE(PurchaseBoosterFromPopup, "Tarrowby.PurchaseBoosterFromPopup")
DESCRIBED_TYPE(BoostARewardDooberAnimCompleted, "Tarrowby.BoostARewardDooberAnimCompleted")
DESCRIBED_TYPE(BoostARewardPreGameTweenEvent, "Tarrowby.BoostARewardPreGameTweenEvent")

}
