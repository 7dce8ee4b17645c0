/*
 * Turns the designers' data for the daily tasks into structs and rejects data with gaps. The
 * constructor checks the top level, fills the structs by the names in the Describe tables, and
 * then goes through the raw data once more to check each bucket. The raw data is needed for this
 * because a default such as 0 in Max can't show that the member was missing.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialGemCustomData.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// A null member counts as missing, and a record that isn't a dictionary fails at the first name.
// An empty list or dictionary passes as a member.
static void RequireMembers(const Value &record, std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names) {
        const Value *member = record.IsDictionary() ? record.AsDictionary().Find(name) : nullptr;
        if (!member || member->IsNull())
            throw FormatError("Required member \"" + std::string(name) + "\" is missing");
    }
}

DailySpecialGemCustomData::DailySpecialGemCustomData(const Dictionary &data) {
    RequireMembers(data, {"buckets", "bucketSeperationLevelWinCaps"});
    Kelvane::CommonSdk::PopulateFromTree(data, *this);
    for (const auto &[name, bucket] : data["buckets"].AsDictionary()) {
        // "rewards_special" isn't demanded, as RewardsHard can stand in for it. The same goes for
        // "rewards" and "allowedDifficulties" in the prototypes below, where empty has a meaning
        // of its own.
        RequireMembers(bucket,
                       {"difficultySettings", "rewards_easy", "rewards_medium", "rewards_hard", "taskPrototypes"});
        const Dictionary members = bucket.AsDictionary();
        for (const Value &prototype : members["taskPrototypes"].AsList())
            RequireMembers(prototype, {"scoreType", "max", "min", "requiredScoreMultiple", "descriptionKey"});
        for (const Value &setting : members["difficultySettings"].AsList())
            RequireMembers(setting, {"difficulty", "quantity", "scale"});
    }
}

void DailySpecialTaskPrototype::Describe(TypeDescription<DailySpecialTaskPrototype> type) {
    type.Field<&DailySpecialTaskPrototype::ScoreType>("scoreType")
        .Field<&DailySpecialTaskPrototype::Max>("max")
        .Field<&DailySpecialTaskPrototype::Min>("min")
        .Field<&DailySpecialTaskPrototype::RequiredScoreMultiple>("requiredScoreMultiple")
        .Field<&DailySpecialTaskPrototype::DescriptionKey>("descriptionKey")
        .Field<&DailySpecialTaskPrototype::Rewards>("rewards")
        .Field<&DailySpecialTaskPrototype::AllowedDifficulties>("allowedDifficulties");
}
void DifficultySetting::Describe(TypeDescription<DifficultySetting> type) {
    type.Field<&DifficultySetting::Difficulty>("difficulty")
        .Field<&DifficultySetting::Quantity>("quantity")
        .Field<&DifficultySetting::Scale>("scale");
}
// The member "taskPrototypes" fills ScoreTypes; the two names differ.
void DailySpecialsBucketModel::Describe(TypeDescription<DailySpecialsBucketModel> type) {
    type.Field<&DailySpecialsBucketModel::DifficultySettings>("difficultySettings")
        .Field<&DailySpecialsBucketModel::RewardsEasy>("rewards_easy")
        .Field<&DailySpecialsBucketModel::RewardsMedium>("rewards_medium")
        .Field<&DailySpecialsBucketModel::RewardsHard>("rewards_hard")
        .Field<&DailySpecialsBucketModel::RewardsSpecial>("rewards_special")
        .Field<&DailySpecialsBucketModel::ScoreTypes>("taskPrototypes");
}
// The constructor requires only the first two members. The other three have defaults in the
// struct, such as 3,600,000 ms, which is an hour.
void DailySpecialGemCustomData::Describe(TypeDescription<DailySpecialGemCustomData> type) {
    type.Field<&DailySpecialGemCustomData::BucketsDict>("buckets")
        .Field<&DailySpecialGemCustomData::BucketSeperationLevelWinCaps>("bucketSeperationLevelWinCaps")
        .Field<&DailySpecialGemCustomData::UseMinorRewardFlow>("useMinorRewardFlow")
        .Field<&DailySpecialGemCustomData::MaxMEPCoolDownDefaultMS>("maxMEPCoolDownDefaultMS")
        .Field<&DailySpecialGemCustomData::MaxMEPCoolDownCompleteMS>("maxMEPCoolDownCompleteMS");
}

}
