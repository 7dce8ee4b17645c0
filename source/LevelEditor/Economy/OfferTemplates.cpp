/*
 * Each hook edits the caller's JSON text in place: it takes SKUs, prices or rewards from the
 * sheet's rows and puts them where the template has a percent sign and a placeholder's name. The
 * hooks for store slots need only the columns of the first row. The other three first read the
 * sync info's JSON data into a record, whose Describe function lists the fields that can be set by
 * name, and then combine it with the rows. No state is kept between calls.
 */
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/FieldType.h"
#include "Foundation/Format.h"
#include "LevelEditor/Economy/PexlarProjectHelpers_Tavro.h"

// Fills the templates for offers of the store and of quests.
namespace LevelEditor {

using Helpers = PexlarProjectHelpers_Tavro;
using SyncSettings = PexlarTavroGSheetSyncSettings;
using Formatter = EconomyRewardHelper::RewardFormatter;

static std::string SkuOf(const Dictionary &row) { return SyncSettings::CellOf(row, Formatter::COL_SKU); }
// The name of the row's offer. Throws if the sheet has no column for it.
static std::string OfferOf(const Dictionary &row) {
    // A cell that isn't text counts as having no name, and both callers skip a row whose name is
    // empty.
    const Value &cell = row[Helpers::COL_OFFER_NUM];
    return cell.IsText() ? std::string(cell.AsText()) : "";
}

// Replaces the placeholders in the given order, since one may begin with another.
static void Fill(std::string &json, const std::vector<std::pair<std::string, std::string>> &textsByPlaceholder) {
    for (const auto &[placeholder, text] : textsByPlaceholder)
        json = Replace(json, "%" + placeholder, text);
}

// Starts from the record's defaults and sets one field for each member of the JSON data, by the
// member's name. A member that is missing or null leaves its field at the default, such as 0 for a
// bundle's duration.
template <typename Record>
static Record ReadJsonData(const Helpers::SyncInfo &syncInfo) {
    const Value data = Json::Parse(syncInfo->jsonData);
    // Valid JSON may also be a list or a single number, which has no named members to copy.
    if (!data.IsDictionary())
        throw FormatError("Json Data is no object in " + syncInfo->ToString());
    Record record;
    for (const auto &[name, value] : data.AsDictionary()) {
        // The record's fields are texts or lists, so numbers, true and false are turned into text.
        if (!value.IsNull())
            Instance::Of(record).Set(name, value.IsText() || value.IsList() ? value : Value(Json::Stringify(value)));
    }
    return record;
}

// --- Slots of the store ---

std::string Helpers::StoreRewardModel::ToJson() const {
    return JsonMembers().Add("key", key).Add("data", data).Add("quantity", quantity).ToJson();
}

void Helpers::_ProcessStoreRewardsTemplate(const SyncInfo &syncInfo, std::string &json, const DataPair &defaultData,
                                           const std::map<std::string_view, DataPair> &dataByKey) {
    // If there are no rows, at() throws, and the template stays as it was.
    const Dictionary &row = syncInfo->rowData.at(0);
    std::vector<StoreRewardModel> rewards;
    for (const auto &[key, column] : Formatter::PopulateRewardColumnData(row)) {
        if (!column.isReward || column.columnValue.empty())
            continue;
        // The data is a dictionary with a single entry: a reward's own pair takes the place of the
        // default pair and isn't added to it.
        const auto ownData = dataByKey.find(key);
        rewards.push_back(
            {key, {ownData == dataByKey.end() ? defaultData : ownData->second}, Parse<int32_t>(column.columnValue)});
    }
    // The placeholder takes the bare number, so "$4.99" becomes 4.99.
    const std::string price = Trim(SyncSettings::CellOf(row, Formatter::COL_IAP_COST), "$");
    // The slots differ only in the prefix of their placeholders: %r1_sku, %r2_sku and %r3_sku all
    // get the same SKU, and likewise for price and rewards.
    for (const std::string slot : {"r1", "r2", "r3"})
        Fill(
            json,
            {{slot + "_sku", SkuOf(row)}, {slot + "_price", price}, {slot + "_rewards", LevelEditor::ToJson(rewards)}});
}

void Helpers::ProcessDifficultyRewardsTemplate(SyncInfo syncInfo, JsonText json, Settings, Logger) {
    _ProcessStoreRewardsTemplate(syncInfo, *json, {"Container", 2});
}
// Here Coins carry {"mainReward": true}, while the other rewards carry {"Container": 2}.
void Helpers::ProcessDBRewardsTemplate(SyncInfo syncInfo, JsonText json, Settings, Logger) {
    _ProcessStoreRewardsTemplate(syncInfo, *json, {"Container", 2}, {{"Coins", {"mainReward", true}}});
}

// --- Offers with data of their own ---

void Helpers::ProcessDualRewardsTemplate(SyncInfo syncInfo, JsonText json, Settings, Logger) {
    const auto data = ReadJsonData<DualRewardsTemplateData>(syncInfo);
    // These values belong to the action as a whole, so they are filled once, before the rows add
    // what differs between the offers.
    Fill(*json, {{"event_id", syncInfo->tavroResourceName},
                 {"showAreYouSure", data.showAreYouSure},
                 {"theme_key", data.theme_key},
                 {"maxPopupCoolDownMs", data.maxPopupCoolDownMs},
                 {"duration", data.duration},
                 {"freq", data.freq},
                 {"until", data.until},
                 {"dtstart", data.dtstart},
                 {"interval", data.interval}});
    for (const Dictionary &row : syncInfo->rowData) {
        const std::string offer = OfferOf(row);
        // The offer's name is the prefix of its placeholders: "left" fills %left_sku,
        // %left_rewards and %left_value_times. A name that contains "left" takes value_times_left,
        // and any other name takes value_times_right.
        if (!offer.empty())
            Fill(*json,
                 {{offer + "_sku", SkuOf(row)},
                  {offer + "_rewards", LevelEditor::ToJson(ProcessGSheetRewardRow(row))},
                  {offer + "_value_times", Contains(offer, "left") ? data.value_times_left : data.value_times_right}});
    }
}

void Helpers::ProcessBuildABundleTemplate(SyncInfo syncInfo, JsonText json, Settings, Logger) {
    const auto data = ReadJsonData<BuildABundleTemplateData>(syncInfo);
    const Dictionary &row = syncInfo->rowData.at(0);
    std::vector<GenericRewardModel> shelfRewards = ProcessGSheetRewardRow(row), staticRewards;
    const auto found = std::ranges::find(shelfRewards, data.StaticRewardKey, &GenericRewardModel::key);
    // The fixed reward moves from the shelf to its own list, so that it isn't offered twice. If
    // its key isn't found, the template is still filled, with all rewards on the shelf and an
    // empty list of fixed ones.
    if (found != shelfRewards.end()) {
        // Copy before erasing, since erase() moves the later rewards down and found no longer
        // refers to this one.
        staticRewards.push_back(*found);
        shelfRewards.erase(found);
    } else
        Norvex::Services::GetLogger<Helpers>().Warn("Static reward key {0} not found in rewards for action {1}",
                                                    data.StaticRewardKey, syncInfo->ToString());
    // Rewards that reward_order doesn't name come first.
    std::ranges::stable_sort(shelfRewards, {}, [&](const GenericRewardModel &reward) {
        // The sort key is the place in reward_order, or -1 if the reward isn't named there. With
        // the order B, A, a shelf of A, C, B becomes C, B, A. As the sort is stable, unnamed
        // rewards keep their order among themselves.
        const auto place = std::ranges::find(data.reward_order, reward.key);
        return place == data.reward_order.end() ? -1 : place - data.reward_order.begin();
    });
    // starttime_unix must come before starttime: otherwise "%starttime" would also match the start
    // of "%starttime_unix" and leave "_unix" behind in the JSON.
    Fill(*json, {{"id", data.id},
                 {"duration", ToText(data.duration)},
                 {"starttime_unix", ToText(data.starttime_unix)},
                 {"starttime", data.starttime},
                 {"sku", SkuOf(row)},
                 {"shelfRewards", LevelEditor::ToJson(shelfRewards)},
                 {"staticRewards", LevelEditor::ToJson(staticRewards)}});
}

void Helpers::ProcessRiraRewardsTemplate(SyncInfo syncInfo, JsonText json, Settings, Logger) {
    const auto data = ReadJsonData<RiraTemplateData>(syncInfo);
    // recurrenceDays fills two placeholders, so the expiry and the length of the recurrence get
    // the same text.
    Fill(*json, {{"questId", data.id},
                 {"showAreYouSure", data.showAreYouSure},
                 {"percentageOffBadgeValue", data.percentageOffBadgeValue},
                 {"originalDisplayPriceValue", data.originalDisplayPriceValue},
                 {"valueMultiplierBadgeValue", data.valueMultiplierBadgeValue},
                 {"duration_expiresAt", data.recurrenceDays},
                 {"unlockTimeMS", data.unlockTimeMS},
                 {"start_recurrence", data.recurrenceStart},
                 {"duration_recurrence", data.recurrenceDays},
                 {"recurrence_count", data.count}});
    for (const Dictionary &row : syncInfo->rowData) {
        const std::string offer = OfferOf(row);
        // The row for all offers supplies only a SKU; its reward cells aren't read. For other rows
        // the name stands inside the placeholder: "2" fills %sku2_buyOneOffers and
        // %rewards2_buyOneOffers.
        if (offer == "Buy All")
            Fill(*json, {{"sku_buyAllOffer", SkuOf(row)}});
        else if (!offer.empty())
            Fill(*json, {{"sku" + offer + "_buyOneOffers", SkuOf(row)},
                         {"rewards" + offer + "_buyOneOffers", LevelEditor::ToJson(ProcessGSheetRewardRow(row))}});
    }
}

using DualRewardsTemplateData = Helpers::DualRewardsTemplateData;
using BuildABundleTemplateData = Helpers::BuildABundleTemplateData;
using RiraTemplateData = Helpers::RiraTemplateData;

void DualRewardsTemplateData::Describe(TypeDescription<DualRewardsTemplateData> type) {
    using Data = DualRewardsTemplateData;
    // ReadJsonData reaches the fields by name through this list, so a field added to the record
    // has to be added here too.
    type.Fields<&Data::value_times_left, &Data::value_times_right, &Data::theme_key, &Data::showAreYouSure,
                &Data::maxPopupCoolDownMs, &Data::freq, &Data::until, &Data::dtstart, &Data::interval,
                &Data::duration>();
}
DESCRIBED_TYPE(DualRewardsTemplateData, "LevelEditor.PexlarProjectHelpers_Tavro.DualRewardsTemplateData")

void BuildABundleTemplateData::Describe(TypeDescription<BuildABundleTemplateData> type) {
    using Data = BuildABundleTemplateData;
    // duration and starttime_unix are numbers, so they reach the template as 0 if the JSON data
    // leaves them out, while a missing text such as id becomes empty.
    type.Fields<&Data::id, &Data::StaticRewardKey, &Data::duration, &Data::starttime_unix, &Data::starttime,
                &Data::reward_order>();
}
DESCRIBED_TYPE(BuildABundleTemplateData, "LevelEditor.PexlarProjectHelpers_Tavro.BuildABundleTemplateData")

void RiraTemplateData::Describe(TypeDescription<RiraTemplateData> type) {
    using Data = RiraTemplateData;
    // The JSON data uses these names, which differ from some placeholders: id fills questId,
    // recurrenceStart fills start_recurrence, and count fills recurrence_count.
    type.Fields<&Data::id, &Data::showAreYouSure, &Data::percentageOffBadgeValue, &Data::originalDisplayPriceValue,
                &Data::valueMultiplierBadgeValue, &Data::unlockTimeMS, &Data::recurrenceStart, &Data::recurrenceDays,
                &Data::count>();
}
DESCRIBED_TYPE(RiraTemplateData, "LevelEditor.PexlarProjectHelpers_Tavro.RiraTemplateData")

}
