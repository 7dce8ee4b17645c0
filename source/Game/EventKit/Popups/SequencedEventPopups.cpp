/*
 * Offers event popups to a sequence of popups, through candidates that differ in how they find
 * their event. When the app is initialised, each asset calls Prepare, which either hands the
 * candidate a validator or lets it take its priority from an active event. Afterwards IsDataValid
 * decides whether the candidate may be shown, and CreatePopupConfig turns the event's id into a
 * configuration. No candidate keeps the event it found: each call looks it up again, so the answer
 * can change between the check and the creation.
 */
#include "Game/EventKit/Popups/SequencedEventPopups.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

std::shared_ptr<PopupConfig> EventCandidate::CreateConfigFor(const IEventModel *event) const {
    return event ? eventPopupConfig->InstanceFor(event->Id()) : nullptr;
}

void ValidatedEventPopupData::SetValidator(AssetValidator *given) {
    // The cast gives null for a null argument as well as for another class, so both are logged.
    // The result replaces any earlier validator, and IsDataValid stays false until a fitting one
    // is set.
    validator = dynamic_cast<ScriptableValidatedEventValidator *>(given);
    if (!validator)
        Services::GetLogger<ValidatedEventPopupData>().Error("Validator is not ScriptableValidatedEventValidator.");
}

// Returns the candidate's priority, unless the event's data sets a popupPriority. That is meant for invitations, so
// popups with ignoresLimit, such as results, ignore it.
static int32_t PriorityWith(const IEventModel *event, const SequencedPopup &candidate) {
    // Casting a null event gives null, so a candidate without an event keeps its own priority
    // here.
    const auto settings = dynamic_cast<const IHasConfigData *>(event);
    if (!settings || candidate.ignoresLimit)
        return candidate.priority;
    // With a candidate priority of 10, a popupPriority of 50 gives 50, and data without that key
    // gives 10.
    return Lenient<int32_t>(settings->ConfigTree(), "popupPriority").value_or(candidate.priority);
}

IEventModel *ValidatedEventPopupData::ValidatedEventModel() const {
    return validator ? validator->ValidatedEventModel() : nullptr;
}

// Worked out at each call, so it follows the event that the validator finds now.
// NamedEventPopupData instead settles its priority once, in Init.
int32_t ValidatedEventPopupData::Priority() const { return PriorityWith(ValidatedEventModel(), *this); }

// A disabled candidate never asks the validator for an event, because enabled is tested first.
bool ValidatedEventPopupData::IsDataValid(const IContext *) { return enabled && ValidatedEventModel(); }

std::shared_ptr<PopupConfig> ValidatedEventPopupData::CreatePopupConfig(const SequenceContext &) {
    return CreateConfigFor(ValidatedEventModel());
}

std::shared_ptr<PopupConfig> AutoPopupLogEventPopupData::CreatePopupConfig(const SequenceContext &context) {
    const std::shared_ptr<PopupConfig> config = ValidatedEventPopupData::CreatePopupConfig(context);
    // The configuration may be null or of a class without this interface. The cast gives null in
    // both cases, and the configuration is returned unmarked.
    if (const auto logged = dynamic_cast<IAutoPopupLogPopupConfig *>(config.get()))
        logged->SetIsAutoPopup(true);
    return config;
}

// --- Candidates that find their event by its class ---

void NamedEventPopupData::Init() {
    const std::vector<IEventModel *> events = Events();
    // Only the first active event counts, in the order of Events. If none is active, priority
    // keeps its present value.
    const auto active = std::ranges::find_if(events, &IEventModel::IsActive);
    if (active != events.end())
        priority = PriorityWith(*active, *this);
}

std::shared_ptr<PopupConfig> NamedEventPopupData::CreatePopupConfig(const SequenceContext &) {
    return CreateConfigFor(FindEvent());
}

// The order of Events decides. For an inactive event followed by an active one, this returns the
// second, but the first if allowInactiveEvents is set.
IEventModel *EventPopupData::FindEvent() const {
    for (IEventModel *event : Events())
        if (allowInactiveEvents || event->IsActive())
            return event;
    return nullptr;
}

// TryGetValidEventModel applies this test to each event, so an override changes both whether the
// popup is shown and which event it is for.
bool StandardizedEventAutoPopPopupData::IsModelValid(IEventModel &model) const {
    return AutoPopEventPopupValidator::MustPop(model, autoPopOn);
}

IEventModel *StandardizedEventAutoPopPopupData::TryGetValidEventModel() const {
    for (IEventModel *event : Events())
        if (IsModelValid(*event))
            return event;
    return nullptr;
}

bool StandardizedEventAutoPopPopupData::IsDataValid(const IContext *context) {
    // The base's conditions come first, so events are searched only for a candidate that passes
    // them. CreatePopupConfig repeats the search through FindEvent, and returns null if no event
    // qualifies by then.
    return SequencedPopup::IsDataValid(context) && TryGetValidEventModel();
}

void EventCandidate::Describe(TypeDescription<EventCandidate> type) {
    type.Base<SequencedPopup>().Fields<&EventCandidate::eventPopupConfig>();
}

void ValidatedEventPopupData::Describe(TypeDescription<ValidatedEventPopupData> type) { type.Base<EventCandidate>(); }
DESCRIBED_TYPE(ValidatedEventPopupData, "Tarrowby.ValidatedEventPopupData")

void AutoPopupLogEventPopupData::Describe(TypeDescription<AutoPopupLogEventPopupData> type) {
    type.Base<ValidatedEventPopupData>();
}
DESCRIBED_TYPE(AutoPopupLogEventPopupData, "Tarrowby.AutoPopupLogEventPopupData")

void NamedEventPopupData::Describe(TypeDescription<NamedEventPopupData> type) {
    type.Base<EventCandidate>().Fields<&NamedEventPopupData::eventTypeName>();
}
void EventPopupData::Describe(TypeDescription<EventPopupData> type) {
    type.Base<NamedEventPopupData>().Fields<&EventPopupData::allowInactiveEvents>();
}
void StandardizedEventAutoPopPopupData::Describe(TypeDescription<StandardizedEventAutoPopPopupData> type) {
    type.Base<NamedEventPopupData>().Fields<&StandardizedEventAutoPopPopupData::autoPopOn>();
}
DESCRIBED_TYPE(EventPopupData, "Tarrowby.ScriptableSequencedEventPopup.PopupData")
DESCRIBED_TYPE(StandardizedEventAutoPopPopupData, "Tarrowby.ScriptableSequencedStandardizedEventAutoPopPopup.PopupData")

// The asset of an event's popup, with data of the class T. A NamedEventPopupData finds the event itself; for other
// data, the asset's validator finds it.
template <typename T>
class SequencedEventPopupAsset final : public ScriptableSequencedPopup<T> {
public:
    static void Describe(TypeDescription<SequencedEventPopupAsset> type) {
        type.template Base<ScriptableSequencedPopup<T>>();
    }

protected:
    void OnEnabled() override {
        // Only subscribes: the data is not prepared until the signal is raised. Until Prepare has
        // set a validator, a validated candidate finds no event and so isn't valid.
        RootProjectContext::OnAppInitialized().Add(Delegate(this, &SequencedEventPopupAsset::Prepare));
    }

private:
    void Prepare() {
        // The choice must be made at compile time, since EventPopupData has no SetValidator and
        // ValidatedEventPopupData has no Init. With a plain if, both calls would have to compile
        // for each T.
        if constexpr (std::derived_from<T, NamedEventPopupData>)
            this->Data().Init();
        else
            this->Data().SetValidator(this->validator.Get());
    }
};
DESCRIBED_TYPE(SequencedEventPopupAsset<EventPopupData>, "Tarrowby.ScriptableSequencedEventPopup")
DESCRIBED_TYPE(SequencedEventPopupAsset<StandardizedEventAutoPopPopupData>,
               "Tarrowby.ScriptableSequencedStandardizedEventAutoPopPopup")
DESCRIBED_TYPE(SequencedEventPopupAsset<ValidatedEventPopupData>, "Tarrowby.ScriptableSequencedValidatedEventPopup")
DESCRIBED_TYPE(SequencedEventPopupAsset<AutoPopupLogEventPopupData>,
               "Tarrowby.ScriptableSequencedAutoPopupLogEventPopup")

}
