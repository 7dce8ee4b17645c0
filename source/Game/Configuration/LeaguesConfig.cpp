/*
 * Reads what each league tier grants and looks it up by the tier's number. Modifiers are kept in a
 * map by tier and name, while rewards sit in a list whose index is the tier, which is why their
 * order in the configuration matters. A new reading clears both before it fills them.
 */
#include "Game/Configuration/LeaguesConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Configuration/NumberedMembers.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

const LeaguesConfig::FeatureModifierConfig *LeaguesConfig::GetTierModifier(int32_t tier, std::string_view name) const {
    const auto *modifiers = tierModifiers.Find(tier);
    return modifiers ? modifiers->Find(name) : nullptr;
}

const RewardModels *LeaguesConfig::GetTierRewards(int32_t tier) const {
    // The pointer leads into the list, so don't keep it across a FromObject that reads the rewards
    // again.
    return tier >= 0 && tier < std::ssize(tierRewards) ? &tierRewards[tier] : nullptr;
}

std::optional<std::pair<int32_t, int32_t>> LeaguesConfig::GetTupleRangeFromString(std::string_view rangeString) {
    constexpr std::string_view digits = "0123456789";
    // Tries one hyphen after the other until one has digits directly on both sides. In "a-b 3-12"
    // the first has none, and the second gives 3 and 12.
    for (size_t hyphen = rangeString.find('-'); hyphen != rangeString.npos;
         hyphen = rangeString.find('-', hyphen + 1)) {
        std::string_view from = rangeString.substr(0, hyphen), to = rangeString.substr(hyphen + 1);
        // If the text is all digits, npos + 1 wraps round to 0 and the whole text stays.
        from = from.substr(from.find_last_not_of(digits) + 1);
        to = to.substr(0, to.find_first_not_of(digits));
        if (!from.empty() && !to.empty())
            return std::pair(Parse<int32_t>(from), Parse<int32_t>(to));
    }
    return std::nullopt;
}

void LeaguesConfig::FeatureModifierConfig::FromObject(const Value &entry) { ConfigReader(entry).Read("value", value); }

void LeaguesConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    if (!reader)
        return;
    reader.Read("enabled", enabled)
        .Read("ftueRequestTrackNumber", ftueLeaguesRequestTrackNumber)
        .Read("debug", debugSetting);
    // From here on the old tiers are gone, even if the new value doesn't name any.
    tierModifiers.clear();
    ForEachNumberedMember(reader.Find("tierModifiers"), std::bind_front(&LeaguesConfig::ReadModifiers, this));
    tierRewards.clear();
    ForEachNumberedMember(reader.Find("tierRewards"), std::bind_front(&LeaguesConfig::ReadRewards, this));
}

void LeaguesConfig::ReadModifiers(int32_t tier, const Value &modifiers) {
    if (tierModifiers.contains(tier))
        throw DuplicateKeyError(Format("The modifiers of tier {0} are there twice", tier));
    ConfigReader::Into(modifiers, tierModifiers[tier]);
}

// Adds the rewards of a tier. The tiers must come in their order, from 0 on.
void LeaguesConfig::ReadRewards(int32_t tier, const Value &rewards) {
    ConfigReader::Into(rewards, tierRewards.emplace_back());
    // A value that is no list still takes up a place, so the tiers after it keep their index.
    if (!rewards.IsList())
        return;
    // The new entry already counts here. Tier 2 as the third entry is found, but if tier 1 was
    // left out, the list has only two entries and this throws.
    if (!GetTierRewards(tier))
        throw OutOfRangeError(Format("The rewards of tier {0} are out of order", tier));
    tierRewards[tier] = tierRewards.back();
}

void LeaguesConfig::Describe(TypeDescription<LeaguesConfig> type) { type.Mark(ConfigRootAttribute{"leagues"}); }
DESCRIBED_TYPE(LeaguesConfig, "Tarrowby.LeaguesConfig")
DESCRIBED_TYPE(ConfigRootHandler<LeaguesConfig>, "Tarrowby.LeaguesConfigHandler")

}
