/*
 * Holds the shared parts of the validators for popups on the map. InitializedValidator waits for
 * the app's initialisation and then calls the virtual Initialize, in which the derived classes
 * subscribe to level loads and to the player's return. These events change a flag that IsDataValid
 * reads and also sets, so asking such a validator is not free of side effects.
 */
#include "Game/UI/Validators/ValidatorBases.h"

#include "Game/Events/PresenceEvents.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The cast finds validators that take a context, whatever their class. The others are asked
// through IsValid, and the context is dropped.
bool AskWithContext(AssetValidator &validator, const IContext *context) {
    const auto contextual = dynamic_cast<IDataValidator<const IContext *> *>(&validator);
    return contextual ? contextual->IsDataValid(context) : validator.IsValid();
}

// A null context, one of another class and one whose Object isn't text all give false. The text
// check comes first, so that Convert only sees text.
bool MapEntryState::IsFirstRun(const IContext *context) {
    const auto generic = dynamic_cast<const GenericContext *>(context);
    return generic && generic->Object().IsText() && Convert<std::string>(generic->Object()) == FIRST_RUN;
}

// An override in a derived class must call this one, or its Initialize is never hooked up.
void InitializedValidator::OnEnabled() {
    RootProjectContext::OnAppInitialized().Add(Delegate(this, &InitializedValidator::Initialize));
}

// Both events clear the same flag. Since IsDataValid sets it, one question uses up the chance,
// even if the popup isn't shown afterwards.
void MapSequencedPopupValidator::Initialize() {
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &MapSequencedPopupValidator::OnLevelLoadComplete);
    events->AddEventHandler<PlayerReturned>(this, &MapSequencedPopupValidator::OnLevelLoadComplete);
}

// Here the two events work against each other: a level load uses up the run, and a return gives it
// back. With oneTimeRunOnly, the first question after the start gives true and the second false.
// After a return the next one gives true again, unless a level was loaded in between.
void RunOnceValidator::Initialize() {
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &RunOnceValidator::OnLevelLoadComplete);
    events->AddEventHandler<PlayerReturned>(Action(this, [this] { alreadyRun = false; }));
}

void InitializedValidator::Describe(TypeDescription<InitializedValidator> type) {
    type.Base<ContextualAssetValidator>();
}
DESCRIBED_TYPE(InitializedValidator, "Tarrowby.InitializedValidator")

void MapSequencedPopupValidator::Describe(TypeDescription<MapSequencedPopupValidator> type) {
    type.Base<InitializedValidator>();
}
DESCRIBED_TYPE(MapSequencedPopupValidator, "Tarrowby.MapSequencedPopupValidator")

void RunOnceValidator::Describe(TypeDescription<RunOnceValidator> type) {
    type.Base<InitializedValidator>().Fields<&RunOnceValidator::oneTimeRunOnly>();
}
DESCRIBED_TYPE(RunOnceValidator, "Tarrowby.RunOnceValidator")

void IntCompareValidator::Describe(TypeDescription<IntCompareValidator> type) {
    type.Base<ContextualAssetValidator>().Fields<&IntCompareValidator::compareValue, &IntCompareValidator::op>();
}
DESCRIBED_TYPE(IntCompareValidator, "Tarrowby.IntCompareValidator")

// The same rule as the base class, under a name of its own for popup sequences that belong to no event.
class RunOncePerMapEntry final : public MapSequencedPopupValidator {
public:
    static void Describe(TypeDescription<RunOncePerMapEntry> type) { type.Base<MapSequencedPopupValidator>(); }
};
DESCRIBED_TYPE(RunOncePerMapEntry, "Tarrowby.RunOncePerMapEntry")

}
