/*
 * Runs a sale in which bundles are claimed or bought one after another, with the player's place
 * kept in the state "currentIndex". ParseConfigData divides the configured ladders into initial,
 * repeated and manual ones. GetLadderTierDataForIndex joins them into one sequence: first the
 * initial bundles, then the repeated ones in a loop, with manual ones at fixed places.
 * CurrentState, the queue and the analytics ids build on that lookup. CollectCurrentLadderTier
 * moves the player on by one bundle, and OnUnawaitedItemGranted does so for a purchase that
 * arrives outside the usual flow.
 */
#include "Game/LiveEvents/LadderSales/LadderSalesQuestModel.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/QuestConfigChangeListener.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/LiveEvents/LadderSales/LadderSalesQuestTracking.h"
#include "Game/Store/PurchaseNote.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Tarrowby {

using namespace Norvex;

static void ReportLadderError(const std::string &message) {
    Services::GetLogger<LadderSalesQuestModel>().Error(message);
}

void LadderSalesQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                       QuestModelManager &questModelManager) {
    BaseStandardizedQuestModel::Initialize(id, questManager, questModelManager);
    // A model that is merely loaded counts as processed. Activate sets this to false, which makes
    // the popup call StartEvent on its next setup.
    EventActivationProcessed = true;
    ParseConfigData();
}

void LadderSalesQuestModel::AddEventListeners() {
    BaseStandardizedQuestModel::AddEventListeners();
    handlers.Add<UnawaitedItemGranted>(this, &LadderSalesQuestModel::OnUnawaitedItemGranted);
    // The component is optional. With it, a changed configuration is parsed again at once, while
    // currentIndex stays as it is and from then on refers to the new ladders.
    if (auto *listener = GetComponent<IQuestConfigChangeListener>())
        listener->SubscribeToQuestConfigChange(*this, Delegate(this, &LadderSalesQuestModel::ParseConfigData));
}

void LadderSalesQuestModel::RemoveEventListeners() {
    BaseStandardizedQuestModel::RemoveEventListeners();
    if (auto *listener = GetComponent<IQuestConfigChangeListener>())
        listener->UnsubscribeFromQuestConfigChange();
}

void LadderSalesQuestModel::Activate() {
    BaseStandardizedQuestModel::Activate();
    EventActivationProcessed = false;
    // Each activation begins at the first bundle, whatever index an earlier run has left behind.
    SetStateData("currentIndex", 0);
}

bool LadderSalesQuestModel::IsUnderAgeSafe() const {
    // A sale marked as suitable is open to everyone. Otherwise only players known to be under age
    // are kept out, so an unknown age doesn't block the sale.
    return ConfigData<bool>("underAgeSafe", false) || !IAgeGateService::IsKnownToBeUnderAge();
}
bool LadderSalesQuestModel::IsActive() const {
    // Time and age count as well as the quest's own state. The popup checks this every second and
    // closes once it is false.
    return BaseStandardizedQuestModel::IsActive() && TimeLeft() > 0 && IsUnderAgeSafe();
}

// --- The configuration ---

void LadderSalesQuestModel::ParseConfigData() {
    try {
        // Manual ladders are appended one by one, so the list must be emptied first, or each new
        // parse would add them again. The initial and repeated ladders are replaced by their
        // setters instead. Pointers from GetManualLadderData don't outlive this call.
        manualLadderDataList.clear();
        for (const auto &[name, ladder] : ConfigData<Dictionary>("laddersConfig", Dictionary()))
            ParseLadder(ladder);
        // The names of the ladders play no part. Sorting by start index makes the search
        // independent of their order in the configuration and puts the earliest ladder in front,
        // which GetManualLadderData falls back to.
        std::ranges::stable_sort(manualLadderDataList, {}, &ManualLadderData::StartIndex);
    } catch (const std::exception &error) {
        // An error ends the parse but goes no further than the log, so neither Initialize nor the
        // listener for changes has to handle it.
        ReportLadderError(
            Format("LadderSalesTimeboxModel ParseConfigData caught unhandled exception: {0}, QuestId: {1}",
                   error.what(), Id()));
    }
}

void LadderSalesQuestModel::ParseLadder(const Value &ladder) {
    const Value given = ladder.IsDictionary() ? ValueAt(ladder.AsDictionary(), "ladderType") : Value();
    const std::optional<int32_t> type = LadderData::ParseLadderType(given);
    if (!type)
        return ReportLadderError("LadderSalesTimeboxModel ParseConfigData has misconfigured data: " +
                                 Json::Stringify(ladder) + " QuestId: " + Id());
    // Reads into a new object each time. LadderData::FromObject leaves old bundles in place when
    // "ladderTiers" is missing, so reusing the current ladder could mix two configurations.
    const auto read = [&] {
        const auto data = std::make_shared<LadderData>();
        data->FromObject(ladder);
        return data;
    };
    switch (LadderType(*type)) {
    case LadderType::Initial:
        return SetInitialLadderData(read());
    case LadderType::Repeated:
        return SetRepeatedLadderData(read());
    case LadderType::Manual:
        return manualLadderDataList.emplace_back().FromObject(ladder);
    }
    // Reached by a number that is no member of the enum. With "ladderType": 7 the type is parsed
    // as 7, but no case takes it.
    ReportLadderError(Format("LadderSalesQuestModel ParseConfigData cannot handle ladder type {0} QuestId: {1}",
                             Convert<std::string>(given), Id()));
}

void LadderSalesQuestModel::SetInitialLadderData(std::shared_ptr<LadderData> data) {
    if (!data)
        return ReportLadderError(
            "LadderSalesQuestModel InitialLadderData set tried to set _initialLadderData to null!");
    // The ladder is replaced only by another ladder, never by null, because the lookups use both
    // pointers without a check.
    initialLadderData = std::move(data);
}
void LadderSalesQuestModel::SetRepeatedLadderData(std::shared_ptr<LadderData> data) {
    if (!data)
        return ReportLadderError(
            "LadderSalesQuestModel RepeatedLadderData set tried to set _repeatedLadderData to null!");
    repeatedLadderData = std::move(data);
}

// --- The ladder ---

const ManualLadderData *LadderSalesQuestModel::GetManualLadderData(int32_t index) const {
    // Both ends are included: a ladder with StartIndex 5 and two bundles holds 5 and 6. An empty
    // ladder holds nothing, as its end lies before its start.
    const auto holds = [index](const ManualLadderData &ladder) {
        return index >= ladder.StartIndex && index <= ladder.EndIndex();
    };
    const auto found = std::ranges::find_if(manualLadderDataList, holds);
    if (found != manualLadderDataList.end())
        return &*found;
    // If no ladder holds the index, the first one is returned, not null. The caller therefore has
    // to compare the index with StartIndex and EndIndex before it reads a bundle.
    return manualLadderDataList.empty() ? nullptr : &manualLadderDataList.front();
}

// With 3 initial bundles, 2 repeated ones and a manual ladder of 1 at StartIndex 5, indexes 0 to 2
// are initial, 3 and 4 are repeated places 0 and 1, and 5 is the manual bundle. Index 6 gives
// place 6 - (3 + 1) = 2, and 2 % 2 = 0, so the loop goes on as if the manual bundle hadn't been
// there.
LadderSalesQuestModel::Tier LadderSalesQuestModel::GetLadderTierDataForIndex(int32_t index) const {
    const int32_t initial = initialLadderData->Count(), repeated = repeatedLadderData->Count();
    // Both ladders are required. An empty repeated ladder would also mean a division by zero in
    // the remainder below. The null returned here makes CurrentState report END.
    if (initial == 0 || repeated == 0) {
        ReportLadderError(Format("LadderSalesQuestModel GetLadderTierDataForIndex cannot build ladder tier queue! "
                                 "Quest Id: {0} initial: {1} repeated: {2}",
                                 Id(), initial, repeated));
        return nullptr;
    }
    const auto tierOf = [](const LadderData &ladder, int32_t place) {
        return place >= 0 && place < ladder.Count() ? ladder.LadderTiers[size_t(place)] : nullptr;
    };
    const auto repeatedTier = [&](int32_t place) {
        // A negative place can arise when a manual ladder starts among the initial bundles. Its
        // remainder would be negative or zero and pick a wrong bundle, so there is none.
        return place < 0 ? nullptr : tierOf(*repeatedLadderData, place % repeated);
    };
    // Initial bundles come before the manual search, so they win if a manual ladder claims the
    // same index.
    if (index < initial)
        return tierOf(*initialLadderData, index);
    const ManualLadderData *manual = GetManualLadderData(index);
    if (!manual || index < manual->StartIndex)
        return repeatedTier(index - initial);
    if (index > manual->EndIndex())
        return repeatedTier(index - (initial + manual->Count()));
    return tierOf(*manual, index - manual->StartIndex);
}

std::vector<LadderSalesQuestModel::Tier> LadderSalesQuestModel::BuildLadderTierDataQueue(int32_t beginningIndex,
                                                                                         int32_t numToBuild) const {
    std::vector<Tier> queue;
    for (int32_t index = beginningIndex; index < beginningIndex + numToBuild; ++index) {
        const Tier tier = GetLadderTierDataForIndex(index);
        // Stops at the first index without a bundle, so the queue has no gaps but may be shorter
        // than numToBuild, or empty.
        if (!tier)
            break;
        queue.push_back(tier);
    }
    return queue;
}

void LadderSalesQuestModel::CollectCurrentLadderTier(int32_t collectedIndex) {
    // Keeps a bundle from being collected twice: after 4 has been collected the current index is
    // 5, and a second call with 4 is refused.
    if (collectedIndex != CurrentIndex())
        return ReportLadderError(Format("LadderSalesQuestModel CollectLadderTier could not collect index {0} as it was "
                                        "not the current index! {1} QuestId: {2}",
                                        collectedIndex, CurrentIndex(), Id()));
    // Tracking has to come before the step, while CurrentIndex and the analytics ids still
    // describe the collected bundle.
    if (const auto *tracking = GetComponent<LadderSalesQuestTracking>())
        tracking->TierCollected(*this);
    SetStateData("currentIndex", collectedIndex + 1);
}

void LadderSalesQuestModel::OnUnawaitedItemGranted(UnawaitedItemGranted &event) {
    const PurchaseNote note = PurchaseNote::Of(event.Item.get());
    // The purchase must have been made for this event and for the very bundle that is current now.
    // A note for a bundle already passed has another offer id and doesn't move the player on.
    if (State() != QuestModelState::InProgress || note.event != Id() || note.offer != GetSubEventIdAnalytics())
        return;
    CollectCurrentLadderTier(CurrentIndex());
    // Raised after the step, because the popup rebuilds its track from the current index in
    // response.
    onPaidLate.Raise();
}

PlayerFacingStates LadderSalesQuestModel::CurrentState() const {
    // An ended sale is treated like one without a bundle, so the ladders aren't looked up and no
    // configuration error is logged for it.
    const Tier tier =
        State() == QuestModelState::Expired || TimeLeft() <= 0 ? nullptr : GetLadderTierDataForIndex(CurrentIndex());
    if (!tier)
        return PlayerFacingStates::END;
    std::shared_ptr<SoftStoreItem> item;
    switch (tier->ItemCategory()) {
    case LadderTierItemCategory::Free:
        return PlayerFacingStates::CLAIM;
    case LadderTierItemCategory::HardStoreItem:
        return PlayerFacingStates::PROGRESS;
    case LadderTierItemCategory::SoftStoreItem:
        // Without a known store item there is no price to show, so the sale counts as ended rather
        // than as free.
        if (tier->StoreItemId().empty() ||
            !Services::Config()->Get<StoreConfig>()->TryGetItem(tier->StoreItemId(), item))
            return PlayerFacingStates::END;
        return item->Cost < 1 ? PlayerFacingStates::CLAIM : PlayerFacingStates::PROGRESS;
    }
    // Reached by a category number outside the enum, which the parser lets through.
    return PlayerFacingStates::END;
}

// --- For analytics ---

std::string LadderSalesQuestModel::GetCurrentTaskId() const {
    const PlayerFacingStates state = CurrentState();
    return state == PlayerFacingStates::PROGRESS ? "paid" : state == PlayerFacingStates::CLAIM ? "free" : "";
}

int32_t LadderSalesQuestModel::GetCurrentLoopsNumOnRepeatLadder() const {
    int32_t others = initialLadderData->Count();
    for (const ManualLadderData &ladder : manualLadderDataList)
        others += ladder.Count();
    const int32_t repeated = repeatedLadderData->Count();
    // Counts finished passes from 0. With 3 initial, 1 manual and 2 repeated bundles, index 6
    // gives (6 - 4) / 2 = 1, the second pass.
    return repeated == 0 ? 0 : (CurrentIndex() - others) / repeated;
}

std::string LadderSalesQuestModel::GetSubEventIdAnalytics() const {
    const Tier tier = GetLadderTierDataForIndex(CurrentIndex());
    if (!tier)
        return "";
    // Uses the bundle's own index within its ladder, not its place in the sale. For the cohort
    // "a", repeated bundle 1 in the second pass becomes "a_Repeated_1_1". Without the pass number,
    // OnUnawaitedItemGranted couldn't tell a purchase from an earlier pass from the current one.
    const std::string place = Format("{0}_{1}_{2}", AnalyticsCohortName(), NameOf(tier->LadderType()), tier->Index());
    return tier->LadderType() == LadderType::Repeated ? Format("{0}_{1}", place, GetCurrentLoopsNumOnRepeatLadder())
                                                      : place;
}

void LadderSalesQuestModel::Describe(TypeDescription<LadderSalesQuestModel> type) {
    // Describes the shape of the settings from the inside out: a bundle, a ladder, then the whole
    // sale. "*" stands for keys that vary, which are the names of the ladders and the indexes of
    // the bundles.
    const EventSettings step = EventSettings().Has<std::string>("itemCategory", "storeItemId").Has<List>("rewards");
    const EventSettings ladder = EventSettings()
                                     .Has<std::string>("ladderType")
                                     .Has<int32_t>("startIndex")
                                     .Has<Dictionary>("ladderTiers", EventSettings().Has<Dictionary>("*", step));
    type.Base<BaseStandardizedQuestModel>().Mark(
        EventSettings()
            .Has<bool>("underAgeSafe", "displayThreeTiersMode")
            .Has<Dictionary>("laddersConfig", EventSettings().Has<Dictionary>("*", ladder))
            .Has<std::string>("analyticsCohortName"));
}
DESCRIBED_TYPE(LadderSalesQuestModel, "Tarrowby.LadderSalesQuestModel")

}
