#include "Game/EventKit/Popups/SequencedEventPopups.h"

#include "Game/Events/OfferQuestion.h"
#include "Game/UI/Sequences/PopupSequenceConfig.h"
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

// Whether the player has begun a level in this session. After an hour's absence, a new session begins.
static bool HasPlayedALevel() { return SessionAndRound::Now().round > 0; }

int32_t EventCandidate::Priority() const {
    constexpr int32_t afterNews = -43;
    // Popups with ignoresLimit come first: they are shown in any case, and the others get what is left of the limit.
    return explainsPoints && HasPlayedALevel() ? afterNews + !ignoresLimit : priority;
}

std::shared_ptr<PopupConfig> EventCandidate::CreateConfigFor(const IEventModel *event) const {
    if (!event)
        return nullptr;
    if (const ServiceRef<UnaskedPopups> unasked; unasked && explainsPoints && UnaskedPopups::Left() == 0)
        unasked->Borrow();
    return eventPopupConfig->InstanceFor(event->Id());
}

void ValidatedEventPopupData::SetValidator(AssetValidator *given) {
    validator = dynamic_cast<ScriptableValidatedEventValidator *>(given);
    if (!validator)
        Services::GetLogger<ValidatedEventPopupData>().Error("Validator is not ScriptableValidatedEventValidator.");
}

// Returns the candidate's priority, unless the event's data sets a popupPriority. That is meant for invitations, so
// popups with ignoresLimit, such as results, ignore it.
static int32_t PriorityWith(const IEventModel *event, const SequencedPopup &candidate) {
    const auto settings = dynamic_cast<const IHasConfigData *>(event);
    if (!settings || candidate.ignoresLimit)
        return candidate.priority;
    return Lenient<int32_t>(settings->ConfigTree(), "popupPriority").value_or(candidate.priority);
}

IEventModel *ValidatedEventPopupData::ValidatedEventModel() const {
    return validator ? validator->ValidatedEventModel() : nullptr;
}

int32_t ValidatedEventPopupData::Priority() const {
    return ExplainsPoints() ? EventCandidate::Priority() : PriorityWith(ValidatedEventModel(), *this);
}

bool ValidatedEventPopupData::IsDataValid(const IContext *) { return enabled && ValidatedEventModel(); }

std::shared_ptr<PopupConfig> ValidatedEventPopupData::CreatePopupConfig(const SequenceContext &) {
    return CreateConfigFor(ValidatedEventModel());
}

std::shared_ptr<PopupConfig> AutoPopupLogEventPopupData::CreatePopupConfig(const SequenceContext &context) {
    const std::shared_ptr<PopupConfig> config = ValidatedEventPopupData::CreatePopupConfig(context);
    if (const auto logged = dynamic_cast<IAutoPopupLogPopupConfig *>(config.get()))
        logged->SetIsAutoPopup(true);
    return config;
}

// --- Candidates that find their event by its class ---

void NamedEventPopupData::Init() {
    const std::vector<IEventModel *> events = Events();
    const auto active = std::ranges::find_if(events, &IEventModel::IsActive);
    if (active != events.end())
        priority = PriorityWith(*active, *this);
}

std::shared_ptr<PopupConfig> NamedEventPopupData::CreatePopupConfig(const SequenceContext &) {
    return CreateConfigFor(FindEvent());
}

IEventModel *EventPopupData::FindEvent() const {
    for (IEventModel *event : Events())
        if (allowInactiveEvents || event->IsActive())
            return event;
    return nullptr;
}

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
    return SequencedPopup::IsDataValid(context) && TryGetValidEventModel();
}

void EventCandidate::Describe(TypeDescription<EventCandidate> type) {
    type.Base<SequencedPopup>().Fields<&EventCandidate::eventPopupConfig, &EventCandidate::explainsPoints>();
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
        RootProjectContext::OnAppInitialized().Add(Delegate(this, &SequencedEventPopupAsset::Prepare));
    }

private:
    void Prepare() {
        if constexpr (std::derived_from<T, NamedEventPopupData>)
            this->Data().Init();
        else
            this->Data().SetValidator(this->validator.Get());
        if (this->Data().ExplainsPoints())
            Services::Event()->AddEventHandler<OfferQuestion>(this, &SequencedEventPopupAsset::OnOfferQuestion);
    }
    void OnOfferQuestion(OfferQuestion &question) { question.MustWait |= HasPlayedALevel() && IsWaiting(); }
    // Whether the popup may still have to be shown. Only asks validators that find events, since others may answer
    // "true" only once.
    bool IsWaiting() {
        const auto finder = dynamic_cast<ScriptableValidatedEventValidator *>(this->validator.Get());
        return this->Data().enabled && this->Data().HasRested(nullptr) && (!finder || finder->ValidatedEventModel()) &&
               this->Data().HasEvent();
    }
};
DESCRIBED_TYPE(SequencedEventPopupAsset<EventPopupData>, "Tarrowby.ScriptableSequencedEventPopup")
DESCRIBED_TYPE(SequencedEventPopupAsset<StandardizedEventAutoPopPopupData>,
               "Tarrowby.ScriptableSequencedStandardizedEventAutoPopPopup")
DESCRIBED_TYPE(SequencedEventPopupAsset<ValidatedEventPopupData>, "Tarrowby.ScriptableSequencedValidatedEventPopup")
DESCRIBED_TYPE(SequencedEventPopupAsset<AutoPopupLogEventPopupData>,
               "Tarrowby.ScriptableSequencedAutoPopupLogEventPopup")

}
