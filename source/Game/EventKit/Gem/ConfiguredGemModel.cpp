#include "Game/EventKit/Gem/ConfiguredGemModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/GrantedPrizes.h"
#include "Game/Player/Runs.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/UI/Templates/UITemplateComponent.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/AsyncService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

ConfiguredGemModel::~ConfiguredGemModel() = default;

void ConfiguredGemModel::Initialize(UserEvent userEvent) {
    BaseGemModel::Initialize(std::move(userEvent));
    featureServiceHelper = GetComponent<FeatureServiceHelper>();
}

Dictionary ConfiguredGemModel::ConfigTree() const {
    return GemUserEvent()->Event ? GemUserEvent()->Event->Data : nullptr;
}

void ConfiguredGemModel::SetStateData(std::string_view name, const Value &value) {
    if (!stateDataPayload)
        stateDataPayload = ObjectDataWrapper(GemUserEvent()->Data);
    // Enumerators are stored as numbers, since the servers know only those. Other values are copied, so that nobody
    // else can change the stored ones.
    stateDataPayload->SetData(name, value.Kind() == ValueKind::Enum ? Value(value.EnumNumber()) : value.Clone());
    if (flushPayloadAtEndOfFrame.IsOver())
        flushPayloadAtEndOfFrame = Services::Async()->AtEndOfFrame(Delegate(this, &ConfiguredGemModel::FlushData));
}

void ConfiguredGemModel::FlushData() {
    // The client writes the data into the user event within this call. From then on the data is read from there, so the
    // payload can go.
    SaveState(*stateDataPayload);
    stateDataPayload.reset();
}

void ConfiguredGemModel::SaveState(ObjectDataWrapper state) {
    const Dictionary before = GemUserEvent()->Data, after = state.ToData();
    // The changes that begin a run of the event, such as dealing its cards, don't count as playing.
    const bool isDealt = !before || RunIn(before) != RunIn(after), wasPlayed = state.GetData<bool>(PLAYED);
    const bool isPlayed = !isDealt && (wasPlayed || HasPlayed(after, before));
    if (isPlayed != wasPlayed)
        state.SetData(PLAYED, isPlayed);
    Client().UpdateData(*this, state);
}

bool ConfiguredGemModel::Pay(std::string_view prizeId, const RewardModels &rewards, int32_t seed,
                             IRewardSource *source) {
    return GrantedPrizes::Grant(Id(), prizeId, [&] {
        ServiceRef<IRewardService>()->ApplyAll(rewards, source ? source : RewardSource(), seed);
    });
}
bool ConfiguredGemModel::HasPaid(std::string_view prizeId) const { return GrantedPrizes::Has(Id(), prizeId); }

void ConfiguredGemModel::Dispose() {
    // Another player may have signed in, so nothing more is written.
    flushPayloadAtEndOfFrame.Stop();
    BaseGemModel::Dispose();
}

bool ConfiguredGemModel::IsRunning() const {
    const GemUserEventState state = GemUserEvent()->State;
    return state == GemUserEventState::InProgress || state == GemUserEventState::Completed;
}

bool ConfiguredGemModel::FeatureServiceReady() const {
    return !featureServiceHelper || featureServiceHelper->FeatureServiceReady();
}

int32_t ConfiguredGemModel::TotalRoundsPlayed() {
    const auto *stats = ServiceRef<User>()->GetComponent<Stats>();
    return stats ? stats->TotalRoundsPlayed() : 0;
}

void ConfiguredGemModel::Describe(TypeDescription<ConfiguredGemModel> type) {
    type.Base<BaseGemModel>().Abstract().Mark(
        EventSettings().Has<int32_t>("isFeatured", "priority", "popupPriority").Has<std::string>("className"));
}

}
