/*
 * Ties an achievement model to its configuration entry and its state record, and keeps the entry
 * current through events. Initialize stores these, hands the model to its components, sets up
 * services and only then listens. An update event swaps in the new entry; an end event does so
 * too, then marks the model as ended and stops listening.
 */
#include "Game/Achievements/BaseAchievementModel.h"

#include "Game/Achievements/AchievementsConfig.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void AbstractAchievementModel::Initialize(std::string newId, Entry entry, StateData data) {
    config = std::move(entry);
    state = std::move(data);
    id = std::move(newId);
}

std::string AbstractAchievementModel::Context() const { return std::string(RewardConstants::Context::FREE); }

AchievementConfigSource AbstractAchievementModel::Source() const {
    // Without an entry the source counts as Local, and the setters below do nothing.
    return config ? config->Source() : AchievementConfigSource::Local;
}
void AbstractAchievementModel::SetSource(AchievementConfigSource source) {
    // This writes to the shared entry, so others that hold the same entry see the change too.
    if (config)
        config->SetSource(source);
}
void AbstractAchievementModel::SetData(const Dictionary &data) {
    if (config)
        config->SetData(data);
}

void AbstractAchievementModel::TrackStart() {
    if (const auto tracking = GetComponent<IAchievementTracking>())
        tracking->TrackStart(*this);
}
void AbstractAchievementModel::TrackProgress() {
    if (const auto tracking = GetComponent<IAchievementTracking>())
        tracking->TrackProgress(*this);
}

void AbstractAchievementModel::Describe(TypeDescription<AbstractAchievementModel> type) {
    type.Base<AssetComponentHolder>()
        .Abstract()
        .Fields<&AbstractAchievementModel::modelType, &AbstractAchievementModel::displayName>();
}
DESCRIBED_TYPE(AbstractAchievementModel, "Tarrowby.AbstractAchievementModel")

BaseAchievementModel::~BaseAchievementModel() = default;

void BaseAchievementModel::Initialize(std::string id, Entry config, StateData state) {
    // Has to go first, since the steps below may already ask for the id, the entry or the state.
    AbstractAchievementModel::Initialize(std::move(id), std::move(config), std::move(state));
    InitializeComponents();
    InitializeServices();
    AddEventListeners();
}

void BaseAchievementModel::InitializeComponents() {
    // Components that don't hold a model are skipped. The others get a bare pointer, which doesn't
    // keep the model alive.
    for (const Owned<DataAsset> &component : Components())
        if (const auto holder = dynamic_cast<IAchievementModelHolder *>(component.get()))
            holder->SetModel(this);
}

void BaseAchievementModel::AddEventListeners() {
    handlers.Add<AchievementUpdatedEvent>(this, &BaseAchievementModel::OnAchievementUpdated);
    handlers.Add<AchievementEndedEvent>(this, &BaseAchievementModel::OnAchievementEnded);
}
void BaseAchievementModel::RemoveEventListeners() { handlers.Remove(); }

bool BaseAchievementModel::IsEventConfigUpdate(const AbstractAchievementEvent &event) const {
    // An event whose model is of another class, or null, gives null here and doesn't match. Ids
    // aren't compared, so an entry with a new id but the same name is accepted.
    const auto entry = dynamic_cast<const AchievementModelConfig *>(event.Model.get());
    return entry && entry->Name() == ModelType();
}

void BaseAchievementModel::OnAchievementUpdated(AchievementUpdatedEvent &event) {
    // Only the entry is replaced. The model keeps the id and the state record it got in
    // Initialize.
    if (IsEventConfigUpdate(event))
        SetConfig(event.Model);
}

void BaseAchievementModel::OnAchievementEnded(AchievementEndedEvent &event) {
    if (!IsEventConfigUpdate(event))
        return;
    // The final entry is taken first, so its source and data can still be read after the end.
    // SetEnded then keeps IsBaseActive false even if that entry says it is active.
    SetConfig(event.Model);
    SetEnded();
    RemoveEventListeners();
}

EventService &BaseAchievementModel::EventService() { return *Services::Event(); }

void BaseAchievementModel::Describe(TypeDescription<BaseAchievementModel> type) {
    type.Base<AbstractAchievementModel>().Abstract();
}
DESCRIBED_TYPE(BaseAchievementModel, "Tarrowby.BaseAchievementModel")

}
