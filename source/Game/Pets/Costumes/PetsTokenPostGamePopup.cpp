/*
 * Finds the pets' quest by the id in the popup's config, hands its token sub-quests to the cards
 * of both layouts, and plays the cards of the active layout once the popup is shown.
 * RoutineInstance holds the running routine, and the hooks for hiding and turning the screen use
 * it to end the show early.
 */
#include "Game/Pets/Costumes/PetsTokenPostGamePopup.h"

#include "Game/Pets/Costumes/IPetsTokenSubQuestModel.h"
#include "Game/Pets/IPetAvatarManager.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Null if the service is missing, the id is unknown or the quest is of another type. Each of these
// is logged.
IPetsTokenQuestModel *PetsTokenPostGamePopup::FindEvent() const {
    const ServiceRef<IQuestModelManager> quests;
    auto *event = quests ? dynamic_cast<IPetsTokenQuestModel *>(quests->GetById(Config().ID)) : nullptr;
    if (!event)
        Services::GetLogger<PetsTokenPostGamePopup>().Error("Pet Token Quest Model is null for quest id {0}",
                                                            Config().ID);
    return event;
}

bool PetsTokenPostGamePopup::Setup() {
    IPetsTokenQuestModel *event = FindEvent();
    if (event)
        SetupCards(*event);
    return event != nullptr;
}

void PetsTokenPostGamePopup::SetupCards(IPetsTokenQuestModel &event) const {
    const auto *quest = dynamic_cast<const IQuestModel *>(&event);
    std::vector<IPetsTokenSubQuestModel *> tokens;
    for (const std::string &id : quest ? quest->SubQuestIds() : std::vector<std::string>()) {
        // The service isn't checked again, because the event itself was found through it. Ids that
        // are no token quests are dropped and the later ones move up, so a card's index counts the
        // token quests, not the ids.
        if (auto *kind = dynamic_cast<IPetsTokenSubQuestModel *>(ServiceRef<IQuestModelManager>()->GetById(id)))
            tokens.push_back(kind);
    }
    if (tokens.empty())
        return;
    // Both layouts are filled, since either may be the active one when the cards start. This has
    // to come before RefreshLastProgress, because Init reads the last progress to find what is
    // new.
    LandscapeCanvas().Init(tokens);
    PortraitCanvas().Init(tokens);
    // Marks the progress as seen, so that the next popup counts from here.
    for (IPetsTokenSubQuestModel *kind : tokens)
        kind->RefreshLastProgress();
}

void PetsTokenPostGamePopup::Display() {
    // Looks the quest up again, as it may have gone since Setup.
    if (FindEvent())
        AutoRotatingPopup::Display();
    else
        ForceClose();
}

void PetsTokenPostGamePopup::OnShowComplete() {
    AutoRotatingPopup::OnShowComplete();
    const Routine routine = PlayCards();
    // Stored before the start: if no card has new tokens, PlayCards may finish at once and clear
    // the field, and a later assignment would bring back a finished routine.
    RoutineInstance = routine;
    StartRoutine(routine);
}

void PetsTokenPostGamePopup::OnHideComplete() {
    std::exchange(RoutineInstance, nullptr).Stop();
    AutoRotatingPopup::OnHideComplete();
}

Routine PetsTokenPostGamePopup::PlayCards() {
    co_await ActiveCanvas().AnimateCardsRoutine();
    // Cleared before closing, so that neither hiding nor a turn of the screen tries to stop this
    // routine while it closes the popup.
    RoutineInstance = nullptr;
    Close();
}

void PetsTokenPostGamePopup::OnScreenOrientationChange(ScreenOrientationChangeEvent &) {
    // Empty before the cards start and after they have ended. A turn before the start needs no
    // stop, as PlayCards picks the active layout when it begins.
    if (!RoutineInstance)
        return;
    std::exchange(RoutineInstance, nullptr).Stop();
    Close();
}

void PetsTokenPostGamePopup::Describe(TypeDescription<PetsTokenPostGamePopup> type) { type.Base<AutoRotatingPopup>(); }
DESCRIBED_TYPE(PetsTokenPostGamePopup, "Tarrowby.PetsTokenPostGamePopup")
DESCRIBED_EVENT_POPUP(PetsTokenPostGamePopupConfig)

}
