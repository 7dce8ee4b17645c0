/*
 * Carries out the steps of a tutorial that change the game: switching input, giving boosters,
 * scrolling the map, charging pets and opening popups. Each Run looks up the services or models it
 * needs, acts if they are there, and then completes the step once on every path, also when it did
 * nothing. EnableUnlimitedBooster is the exception, as it hands the callback to its event. Giving
 * boosters is the only command with memory: a flag for refreshes, and a note in the player's
 * record for later starts.
 */
#include "Game/Tutorials/TutorialCommands.h"

#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Game/Achievements/IFtueModPieceGameplayModel.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/TutorialEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/User.h"
#include "Game/Powers/IPowerManagerService.h"
#include "Game/Tutorials/FtuePopupConfigs.h"
#include "Game/Tutorials/TutorialLookups.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

void EnterPlayGameBehaviourTutorialCommand::Run(const Call &call) {
    call.eventService.Dispatch<MatchGame::EnterPlayGameBehaviour>();
    call.onComplete();
}

void ExitPlayGameBehaviourTutorialCommand::Run(const Call &call) {
    call.eventService.Dispatch<MatchGame::ExitPlayGameBehaviour>();
    call.onComplete();
}

// --- Boosters ---

void AddBoostersTutorialCommand::Run(const Call &call) {
    const ServiceRef<BaseUser> user;
    const ServiceRef<Norvex::IRewardService> rewards;
    // A step that is only refreshed doesn't give its boosters again. But it does give them if the screen changed before
    // they were given at all.
    isGiven = isGiven && call.tutorialManager.Refreshing();
    // The flag is set only once everything needed is there, so a run that lacked a service or a
    // valid booster can still give on the next refresh. The check of the user has to come before
    // the inventory is asked for.
    if (!isGiven && user && rewards && user->GetComponent<Inventory>()->Boosters().IsValidBooster(boosterName)) {
        isGiven = true;
        const Norvex::TutorialDefinition *tutorial = call.tutorialManager.CurrentTutorial();
        // The flag alone isn't enough. When the step is run anew and not refreshed, the flag is
        // reset above, and only the player's record then holds back a second gift.
        if (MarkPaid(tutorial))
            Norvex::PaidOnce::Pay(Norvex::PaidOnce::PRIZE,
                                  tutorial ? Format("{0}/{1}", tutorial->Name(), boosterName) : "",
                                  [&] { Grant(*rewards, call.eventService); });
    }
    call.onComplete();
}

// How many gifts of the same booster the tutorial has before this one.
int32_t AddBoostersTutorialCommand::CountEarlierGifts(const Norvex::TutorialDefinition &tutorial) const {
    int32_t count = 0;
    for (const Norvex::TutorialStep &step : tutorial.steps)
        for (const Ref<Norvex::BaseTutorialCommand> &command : step.commands) {
            // Compares objects, not names, since several gifts may name the same booster. The
            // count stops at this one, so later gifts don't matter.
            if (command.Get() == this)
                return count;
            const auto *gift = dynamic_cast<const AddBoostersTutorialCommand *>(command.Get());
            // Adds 1 for a match and 0 otherwise. Commands of other types give a null gift and
            // count as 0.
            count += gift && gift->boosterName == boosterName;
        }
    // Reached only if the tutorial doesn't hold this command. It is then treated like a first
    // gift.
    return 0;
}

// Stores that the tutorial has paid this gift, and returns whether it is the first time. A tutorial that was cut short
// when the app ended begins anew, but must not pay again.
bool AddBoostersTutorialCommand::MarkPaid(const Norvex::TutorialDefinition *tutorial) const {
    // Without a record or a tutorial there is nothing to note the gift under, so it counts as not
    // yet paid.
    const auto *record = ServiceRef<BaseUser>()->GetComponent<Tutorials>();
    if (!record || !tutorial)
        return true;
    // In a tutorial "Intro", the first gift of "Hammer" is noted as "Intro.paid.Hammer" and the
    // second as "Intro.paid.Hammer.2". Renaming the tutorial, or putting another gift of the same
    // booster before this one, changes the key, and players who had the gift would no longer be
    // recognised. The amount is not part of the key.
    std::string paid = Format("{0}.paid.{1}", tutorial->Name(), boosterName);
    if (const int32_t earlier = CountEarlierGifts(*tutorial))
        paid += Format(".{0}", earlier + 1);
    // Must be read before the next line, which would make every gift look paid.
    const bool wasPaid = record->HasCompleted(paid);
    record->SetCompleted(paid, true);
    return !wasPaid;
}

void AddBoostersTutorialCommand::Grant(Norvex::IRewardService &rewards, Norvex::EventService &events) {
    rewards.Apply({boosterName, amount}, this);
    // The command names itself as the source in both calls, so the flow can tell this gift's
    // rewards from others. The flow is optional: without it the boosters are still applied and
    // announced.
    if (const ServiceRef<Norvex::IRewardFlowManager> flow; flow)
        flow->RemoveRewards(*this);
    AddBoostersFromTutorial added;
    added.BoosterName = boosterName;
    events.Dispatch(added);
}

// The step goes on when the receiver of the event calls onComplete, so it must not be called here
// too.
void EnableUnlimitedBoosterTutorialCommand::Run(const Call &call) {
    EnableUnlimitedBooster event;
    event.boosterName = boosterName;
    event.onComplete = call.onComplete;
    call.eventService.Dispatch(event);
}

// --- The map ---

void IslandCanvasScrollToPageCommand::Run(const Call &call) {
    RequestIslandCanvasScrollToPage event;
    event.PageId = pageId;
    // The callback isn't passed on, so the step doesn't wait for the map to arrive at the page.
    call.eventService.Dispatch(event);
    call.onComplete();
}

// --- Powers ---

void BlockPowerInputTutorialCommand::Run(const Call &call) {
    const BoardPowers::IPowerManager *powers = PlayedPowers();
    // Either lookup may give null, for instance when no board is played. A command with block set
    // to false lifts what an earlier one has set.
    if (auto *state = powers ? powers->Modules().GetModule<BoardPowers::GameStateModule>() : nullptr)
        state->SetBlockAllInput(block);
    call.onComplete();
}

void SetPetChargingModuleTutorialCommand::Run(const Call &call) {
    // Charges just the first power of the pet that has a charging module. If the first of three
    // has none, the second is charged and the third stays as it is.
    for (const BoardPowers::IActionablePower *power : ActivePowersOfPet(petDefinition.Get())) {
        auto *charging = power->Modules().GetModule<BoardPowers::ChargingModule>();
        if (!charging)
            continue;
        // The type of the argument chooses between a part and a count, so the cast below is needed
        // for more than rounding. A value of 0.5 means half the charge here, but would be cut to a
        // count of 0 there.
        if (usePercent)
            charging->Set(value, updateViews);
        else
            charging->Set(int32_t(value), updateViews);
        break;
    }
    call.onComplete();
}

// --- Popups. The last tutorial's popup may still be open. ---

void ShowGenericPopupTutorialCommand::Run(const Call &call) {
    // A step without a config opens nothing and still completes.
    if (popupConfig)
        Services::Popup()->SetNextPopup(popupConfig->Config());
    call.onComplete();
}

void ShowPetPopupTutorialCommand::Run(const Call &call) {
    if (ActivePowersOfPet(petDefinition.Get()).empty())
        return call.onComplete();
    // The two configs differ only in their popup type. A value added to the enum would fall into
    // the second branch until it gets its own.
    if (type == PetPopupType::Board)
        Services::Popup()->SetNextPopup(std::make_shared<PetBoardFtuePopupConfig>(petDefinition));
    else
        Services::Popup()->SetNextPopup(std::make_shared<PetChargedFtuePopupConfig>(petDefinition));
    call.onComplete();
}

void ShowModPieceGameplayPopupTutorialCommand::Run(const Call &call) {
    const auto model = FindFirstAchievement<IFtueModPieceGameplayModel>();
    // The null check has to come first. A piece can be named only if it passed, so the model needs
    // no further check once the piece is known not to be empty.
    const bool mayShow = model && model->CanShowComponents() && model->CanShowFtuePopup();
    const std::string piece = mayShow ? model->GetNextFtueForSurfacing() : std::string();
    if (piece.empty())
        return call.onComplete();
    // The piece was fetched once, before these calls change the model, so the marks and the popup
    // concern the same one. Asking again for the popup could name another piece.
    model->SetTutorialsShown(piece);
    model->ResetTappableLevelAttempt(piece);
    model->CheckResurfacing(piece);
    model->CheckInitialSurfacing();
    model->CheckAdvanceToNextFtueMode();
    Services::Popup()->SetNextPopup(model->FtuePopup(piece));
    call.onComplete();
}

// --- Descriptions ---

void EnterPlayGameBehaviourTutorialCommand::Describe(TypeDescription<EnterPlayGameBehaviourTutorialCommand> type) {
    type.Base<BaseTutorialCommand>();
}
void ExitPlayGameBehaviourTutorialCommand::Describe(TypeDescription<ExitPlayGameBehaviourTutorialCommand> type) {
    type.Base<BaseTutorialCommand>();
}
// The flag isGiven is left out, since it belongs to the running tutorial and not to its data.
void AddBoostersTutorialCommand::Describe(TypeDescription<AddBoostersTutorialCommand> type) {
    type.Base<BaseTutorialCommand>()
        .Fields<&AddBoostersTutorialCommand::boosterName, &AddBoostersTutorialCommand::amount>();
}
void EnableUnlimitedBoosterTutorialCommand::Describe(TypeDescription<EnableUnlimitedBoosterTutorialCommand> type) {
    type.Base<BaseTutorialCommand>().Fields<&EnableUnlimitedBoosterTutorialCommand::boosterName>();
}
void IslandCanvasScrollToPageCommand::Describe(TypeDescription<IslandCanvasScrollToPageCommand> type) {
    type.Base<BaseTutorialCommand>().Fields<&IslandCanvasScrollToPageCommand::pageId>();
}
void BlockPowerInputTutorialCommand::Describe(TypeDescription<BlockPowerInputTutorialCommand> type) {
    type.Base<BaseTutorialCommand>().Fields<&BlockPowerInputTutorialCommand::block>();
}
void SetPetChargingModuleTutorialCommand::Describe(TypeDescription<SetPetChargingModuleTutorialCommand> type) {
    using Self = SetPetChargingModuleTutorialCommand;
    type.Base<BaseTutorialCommand>()
        .Fields<&Self::petDefinition, &Self::value, &Self::usePercent, &Self::updateViews>();
}
void ShowGenericPopupTutorialCommand::Describe(TypeDescription<ShowGenericPopupTutorialCommand> type) {
    type.Base<BaseTutorialCommand>().Fields<&ShowGenericPopupTutorialCommand::popupConfig>();
}
void ShowPetPopupTutorialCommand::Describe(TypeDescription<ShowPetPopupTutorialCommand> type) {
    using Self = ShowPetPopupTutorialCommand;
    // The data calls this field "petPopupType", unlike the member, so the name is given by hand
    // and must stay if the member is renamed.
    type.Base<BaseTutorialCommand>().Fields<&Self::petDefinition>().Field<&Self::type>("petPopupType");
}
void ShowModPieceGameplayPopupTutorialCommand::Describe(
    TypeDescription<ShowModPieceGameplayPopupTutorialCommand> type) {
    type.Base<BaseTutorialCommand>();
}
// A new popup type needs a line here as well, or the data has no name for it.
DESCRIBED_ENUM(ShowPetPopupTutorialCommand::PetPopupType, "Tarrowby.ShowPetPopupTutorialCommand.PetPopupType",
               {"Board", ShowPetPopupTutorialCommand::PetPopupType::Board},
               {"Charged", ShowPetPopupTutorialCommand::PetPopupType::Charged})
DESCRIBED_TYPE(PetBoardFtuePopupConfig, "Tarrowby.PetBoardFtuePopupConfig")
DESCRIBED_TYPE(PetChargedFtuePopupConfig, "Tarrowby.PetChargedFtuePopupConfig")
DESCRIBED_TYPE(EnterPlayGameBehaviourTutorialCommand, "Tarrowby.EnterPlayGameBehaviourTutorialCommand")
DESCRIBED_TYPE(ExitPlayGameBehaviourTutorialCommand, "Tarrowby.ExitPlayGameBehaviourTutorialCommand")
DESCRIBED_TYPE(AddBoostersTutorialCommand, "Tarrowby.AddBoostersTutorialCommand")
DESCRIBED_TYPE(EnableUnlimitedBoosterTutorialCommand, "Tarrowby.EnableUnlimitedBoosterTutorialCommand")
DESCRIBED_TYPE(IslandCanvasScrollToPageCommand, "Tarrowby.IslandCanvasScrollToPageCommand")
DESCRIBED_TYPE(BlockPowerInputTutorialCommand, "Tarrowby.BlockPowerInputTutorialCommand")
DESCRIBED_TYPE(SetPetChargingModuleTutorialCommand, "Tarrowby.SetPetChargingModuleTutorialCommand")
DESCRIBED_TYPE(ShowGenericPopupTutorialCommand, "Tarrowby.ShowGenericPopupTutorialCommand")
DESCRIBED_TYPE(ShowPetPopupTutorialCommand, "Tarrowby.ShowPetPopupTutorialCommand")
DESCRIBED_TYPE(ShowModPieceGameplayPopupTutorialCommand, "Tarrowby.ShowModPieceGameplayPopupTutorialCommand")

}
