/*
 * Decides whether popups for live events may open, by looking the events up anew each time a
 * validator is asked. One family scans the events of its class for the first that passes the
 * virtual IsModelValid. The sequenced family wants an active event and then defers to
 * MapSequencedPopupValidator, and it finds nothing until Initialize has run. Two validators change
 * state when they pass, one in itself and one in the event, so asking them twice can give two
 * answers.
 */
#include "Game/EventKit/EventValidators.h"

#include "Engine/Assets/FeatureService.h"

namespace Tarrowby {

using namespace Norvex;

std::vector<IEventModel *> FindEventsOfType(const ModelKind &kind) {
    const auto events = FindService<IEventModelManager>();
    // Without a manager the list is empty, which callers treat like having no events. The list is
    // a local copy, so the filter leaves the manager's own list alone and keeps its order; "first
    // event" below means first in that order.
    std::vector<IEventModel *> found = events ? events->AllEvents() : std::vector<IEventModel *>();
    std::erase_if(found, [&](const IEventModel *model) { return !kind.Has(*model); });
    return found;
}

bool IsFeatureReady(const Type *featureType) {
    const auto features = FindService<FeatureService>();
    try {
        // The null checks must come before the dereference. A feature that the service doesn't
        // know throws MissingKeyError, which counts as not ready.
        return features && featureType && features->IsFeatureReady(*featureType, false);
    } catch (const MissingKeyError &) {
        return false;
    }
}

IEventModel *ScriptableValidatedEventValidator::ValidatedEventModel() {
    for (IEventModel *model : FindEventsOfType(eventTypeName)) {
        // Stops at the first match, so the rule isn't asked about later events.
        if (IsModelValid(*model))
            return model;
    }
    return nullptr;
}

bool AutoPopEventPopupValidator::MustPop(IEventModel &model, AutoPopOn on) {
    const IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(&model);
    // An event without a layer fails before either question is asked.
    return layer && (on == AutoPopOn::Activation ? layer->MustPopOnActivate() : layer->MustPopOnDeactivate());
}

bool OptInReminderSequencedPopupValidator::IsModelValid(IEventModel &model) {
    const auto reminder = dynamic_cast<IOptInReminder *>(&model);
    return model.IsActive() && reminder && reminder->CanShowOptInReminder();
}

bool OptInReminderIsEventStartedSequencedPopupValidator::IsModelValid(IEventModel &model) {
    const auto state = dynamic_cast<IStandardizedState *>(&model);
    // The base rule is called by its qualified name, since a plain IsModelValid call would
    // dispatch back here without end. With isEventStarted left at false, an event passes only
    // while EventWasStarted() is false.
    return OptInReminderSequencedPopupValidator::IsModelValid(model) && state &&
           state->EventWasStarted() == isEventStarted;
}

void SequencedEventPopupValidator::Initialize() {
    MapSequencedPopupValidator::Initialize();
    // Opens GetEvents, which returns an empty list until this is set.
    isInitialized = true;
}

std::vector<IEventModel *> SequencedEventPopupValidator::GetEvents() const {
    return isInitialized ? FindEventsOfType(eventTypeName) : std::vector<IEventModel *>();
}

bool SequencedEventPopupValidator::IsDataValid(const IContext *const &context) {
    // The base class is asked only if some event is active. With no events any_of is false, so the
    // base rule isn't reached.
    return std::ranges::any_of(GetEvents(), &IEventModel::IsActive) && MapSequencedPopupValidator::IsDataValid(context);
}

bool RunOnceSequencedEventValidator::IsDataValid(const IContext *const &context) {
    if (alreadyRun)
        return false;
    // A failed attempt leaves the flag false, so the next call tries again. If the base rule gives
    // false, then true, the answers are false, true, and from then on false.
    alreadyRun = SequencedEventPopupValidator::IsDataValid(context);
    return alreadyRun;
}

bool RunOncePerEventValidator::IsValid() {
    const std::vector<IEventModel *> events = FindEventsOfType(eventTypeName);
    // A non-null result also proves that the list isn't empty, which the use of events[0] below
    // relies on.
    const auto introduction = events.empty() ? nullptr : dynamic_cast<IEventFTUE *>(events[0]);
    if (!introduction || !events[0]->IsActive() || introduction->HasShownFTUE())
        return false;
    // The mark is set by the check itself, not when a popup is shown, so a caller that gets true
    // has used up this event's introduction.
    introduction->SetHasShownFTUE(true);
    return true;
}

void ScriptableValidatedEventValidator::Describe(TypeDescription<ScriptableValidatedEventValidator> type) {
    // Subclasses name this type as their base and list only the fields that they add.
    type.Base<AssetValidator>().Fields<&ScriptableValidatedEventValidator::eventTypeName>();
}
DESCRIBED_TYPE(ScriptableValidatedEventValidator, "Tarrowby.ScriptableValidatedEventValidator")

void AutoPopEventPopupValidator::Describe(TypeDescription<AutoPopEventPopupValidator> type) {
    type.Base<ScriptableValidatedEventValidator>().Fields<&AutoPopEventPopupValidator::autoPopOn>();
}
DESCRIBED_TYPE(AutoPopEventPopupValidator, "Tarrowby.AutoPopEventPopupValidator")

void OptInReminderSequencedPopupValidator::Describe(TypeDescription<OptInReminderSequencedPopupValidator> type) {
    type.Base<ScriptableValidatedEventValidator>();
}
DESCRIBED_TYPE(OptInReminderSequencedPopupValidator, "Tarrowby.OptInReminderSequencedPopupValidator")

void OptInReminderIsEventStartedSequencedPopupValidator::Describe(
    TypeDescription<OptInReminderIsEventStartedSequencedPopupValidator> type) {
    type.Base<OptInReminderSequencedPopupValidator>()
        .Fields<&OptInReminderIsEventStartedSequencedPopupValidator::isEventStarted>();
}
DESCRIBED_TYPE(OptInReminderIsEventStartedSequencedPopupValidator,
               "Tarrowby.OptInReminderIsEventStartedSequencedPopupValidator")

void SequencedEventPopupValidator::Describe(TypeDescription<SequencedEventPopupValidator> type) {
    type.Base<MapSequencedPopupValidator>().Fields<&SequencedEventPopupValidator::eventTypeName>();
}
DESCRIBED_TYPE(SequencedEventPopupValidator, "Tarrowby.SequencedEventPopupValidator")

void RunOnceSequencedEventValidator::Describe(TypeDescription<RunOnceSequencedEventValidator> type) {
    // The flag alreadyRun isn't listed, as it is state of the running app and not a setting.
    type.Base<SequencedEventPopupValidator>();
}
DESCRIBED_TYPE(RunOnceSequencedEventValidator, "Tarrowby.RunOnceSequencedEventValidator")

void RunOncePerEventValidator::Describe(TypeDescription<RunOncePerEventValidator> type) {
    type.Base<AssetValidator>().Fields<&RunOncePerEventValidator::eventTypeName>();
}
DESCRIBED_TYPE(RunOncePerEventValidator, "Tarrowby.RunOncePerEventValidator")

DESCRIBED_ENUM(AutoPopEventPopupValidator::AutoPopOn, "Tarrowby.AutoPopEventPopupValidator.AutoPopOn",
               {"Activation", AutoPopEventPopupValidator::AutoPopOn::Activation},
               {"Deactivation", AutoPopEventPopupValidator::AutoPopOn::Deactivation})
DESCRIBED_ENUM(FeaturedEventType, "Tarrowby.FeaturedEventType", {"None", FeaturedEventType::None},
               {"WelcomeScreen", FeaturedEventType::WelcomeScreen}, {"Badge", FeaturedEventType::Badge},
               {"InGameBanner", FeaturedEventType::InGameBanner})

}
