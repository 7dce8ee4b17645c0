/*
 * Defines kinds of daily quests and fills a subquest from one of them. Refresh keeps, for each
 * difficulty, the authored goals that pass OnCompare, and IsAvailable and GetRandomValue work on
 * these kept lists. GenerateDailySpecialsData draws a goal, parameters and a reward and writes
 * them into the subquest, while titles, descriptions and badges are made on request from the
 * values passed in. Subclasses vary the parameters, the description, the badge or the comparison.
 * The macros create kinds that differ only in constructor arguments or in their type.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialsDefinitions.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsQuestModels.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "MatchGame/Presentation/Views/BlockViews.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Rewards/PayoutTable.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// --- Common to all tasks ---

void BaseDailySpecialsDefinition::Refresh() {
    // An inactive definition keeps its old lists, which does no harm to IsAvailable, since that
    // also tests isActive.
    if (!isActive)
        return;
    for (const auto &[difficulty, authored] : {std::pair(DailySpecialsType::Easy, &easyValues),
                                               {DailySpecialsType::Medium, &mediumValues},
                                               {DailySpecialsType::Hard, &hardValues}}) {
        std::vector<int32_t> &kept = values[std::string(difficulty)];
        // Emptied first, so that repeated refreshes don't pile up values and goals that no longer
        // pass OnCompare disappear.
        kept.clear();
        std::ranges::copy_if(*authored, std::back_inserter(kept), [this](int32_t value) { return OnCompare(value); });
    }
}
bool BaseDailySpecialsDefinition::IsAvailable(std::string_view difficulty) const {
    const auto found = values.find(difficulty);
    // A difficulty whose goals were all filtered out is unavailable, just like one that was never
    // refreshed.
    return isActive && available && found != values.end() && !found->second.empty();
}

[[noreturn]] static void ThrowUnsupported() { throw InvalidOperationError("difficulty value not supported"); }

// Draws from the goals kept by Refresh. A difficulty without an entry throws, while one whose list
// is empty gives 0, so callers should ask IsAvailable first.
int32_t BaseDailySpecialsDefinition::GetRandomValue(std::string_view difficulty) {
    const auto found = values.find(difficulty);
    if (found == values.end())
        ThrowUnsupported();
    const std::vector<int32_t> &goals = found->second;
    return goals.empty() ? 0 : goals[size_t(random.CreateInt(0, int32_t(goals.size())))];
}
Dictionary BaseDailySpecialsDefinition::GetRandomReward(std::string_view difficulty) {
    // Points at the table's reference and not at the table, to tell two cases apart: null means an
    // unknown difficulty and throws, while an empty reference means that no table is set and leads
    // to a null reward.
    const Ref<WeightedPayoutTable> *table = difficulty == DailySpecialsType::Easy     ? &easyReward
                                            : difficulty == DailySpecialsType::Medium ? &mediumReward
                                            : difficulty == DailySpecialsType::Hard   ? &hardReward
                                                                                      : nullptr;
    if (!table)
        ThrowUnsupported();
    const auto drawn = *table ? (*table)->Generate(1) : nullptr;
    if (!drawn || drawn->Payouts.empty())
        return nullptr;
    // Only the first payout of the draw becomes the reward, since the subquest gets a single type
    // and amount.
    const RewardModel &reward = drawn->Payouts.front();
    return Dictionary{{"type", reward.Key}, {"amount", reward.Quantity}};
}

void BaseDailySpecialsDefinition::GenerateDailySpecialsData(std::string_view difficulty,
                                                            DailySpecialsSubQuestModel &subQuest) {
    // Clears the subquest before it is filled, so it must stay ahead of the setters.
    subQuest.Reset();
    subQuest.SetGroup(NameOf(group));
    // Takes the type of the actual object, so a subclass is recorded under its own name and not
    // that of the base class.
    subQuest.SetType(std::string(Type::OfObject(*this).Name()));
    subQuest.SetTargetValue(GetRandomValue(difficulty));
    // The parameters are drawn once and kept with the subquest, so a randomly chosen variant can
    // be passed back for its description and badge.
    subQuest.SetData(GetRandomParams(difficulty));
    subQuest.SetReward(GetRandomReward(difficulty));
}

std::string BaseDailySpecialsDefinition::GetTitle(int32_t targetValue) const {
    return Services::Translation()->Translate(titleKey, targetValue);
}
std::string BaseDailySpecialsDefinition::GetDescription(int32_t targetValue, const Value &) const {
    return Services::Translation()->Translate(descriptionKey, targetValue);
}
void BaseDailySpecialsDefinition::LoadBadge(const Delegate<void(Hostside::Sprite *)> &callback, const Dictionary &) {
    // Without a badge sprite the callback is never called. Otherwise it gets the sprite from the
    // asset load.
    if (!badgeSprite.IsEmpty())
        Services::Asset()->Load<Hostside::Sprite>(badgeSprite)->WithValue({this, [callback](const auto &sprite) {
                                                                               callback(sprite.Get());
                                                                           }});
}

void BaseDailySpecialsDefinition::Describe(TypeDescription<BaseDailySpecialsDefinition> type) {
    using Self = BaseDailySpecialsDefinition;
    type.Base<DataAsset>()
        .Fields<&Self::easyValues, &Self::mediumValues, &Self::hardValues, &Self::easyReward, &Self::mediumReward,
                &Self::hardReward, &Self::badgeSprite, &Self::titleKey, &Self::descriptionKey>()
        .Field<&Self::group>("Group")
        .Field<&Self::isActive>("IsActive");
}
DESCRIBED_TYPE(BaseDailySpecialsDefinition, "Tarrowby.BaseDailySpecialsDefinition")
DESCRIBED_ENUM(DailySpecialsGroup, "Tarrowby.DailySpecialsGroup", {"beatLevels", DailySpecialsGroup::beatLevels},
               {"reachLevel", DailySpecialsGroup::reachLevel}, {"collectStars", DailySpecialsGroup::collectStars},
               {"collectBlocks", DailySpecialsGroup::collectBlocks},
               {"collectCombos", DailySpecialsGroup::collectCombos}, {"craftRecipe", DailySpecialsGroup::craftRecipe},
               {"chefRank", DailySpecialsGroup::chefRank})

// --- Collecting pieces ---

Dictionary CollectBlockDefinition::GetRandomParams(std::string_view) {
    // CollectRandomBlock::LoadBadge reads the same two keys, so they have to be changed together.
    return Dictionary{{"objectType", objectType}, {"variant", variant}};
}
void CollectBlockDefinition::Describe(TypeDescription<CollectBlockDefinition> type) {
    type.Base<BaseDailySpecialsDefinition>()
        .Fields<&CollectBlockDefinition::objectType, &CollectBlockDefinition::variant>();
}

std::string CollectRandomBlock::DrawVariant() const {
    // Each call seeds a new randomizer, so two calls may give different variants. An empty list
    // gives an empty name.
    return variants.empty() ? "" : variants[size_t(Randomizer(Randomizer::RandomSeed()).CreateInt(0, variants.size()))];
}
Dictionary CollectRandomBlock::GetRandomParams(std::string_view) {
    return Dictionary{{"objectType", objectType}, {"variant", DrawVariant()}};
}
std::string CollectRandomBlock::GetDescription(int32_t targetValue, const Value &param) const {
    // A text parameter is taken as the variant to describe. For other kinds of values one is
    // drawn.
    const std::string variant = param.IsText() ? std::string(param.AsText()) : DrawVariant();
    // The part before the first capital V is the color's translation key: "RedVariant" becomes
    // "red". A name without a V is used whole, because substr accepts npos as a length.
    const std::string color = ToLower(variant.substr(0, variant.find('V')));
    const auto texts = Services::Translation();
    return texts->Translate(descriptionKey, targetValue, texts->Translate(color));
}
// Takes the picture from the board's blocks instead of badgeSprite. The callback runs before this
// returns, and isn't called at all if the board, the block or the variant can't be found.
void CollectRandomBlock::LoadBadge(const Delegate<void(Hostside::Sprite *)> &callback, const Dictionary &userParams) {
    const MatchGame::BoardDefinition *board = ServiceRef<ILevelDataPayload>()->DefaultBoardDefinition();
    const auto named = [&userParams](std::string_view key) {
        return MatchGame::NameId(Lenient<std::string>(userParams, key).value_or(""));
    };
    const MatchGame::BlockDefinition *block = board ? board->FindBlock(named("objectType")) : nullptr;
    if (!block)
        return;
    const auto variants = block->VariantDefinitions();
    const auto found = std::ranges::find_if(
        variants, [id = named("variant")](const auto &variant) { return variant && variant->Id() == id; });
    // The sprite is chosen by the variant's position in the full list. Null entries never match
    // but still count: in a list of null, blue and red, red has index 2.
    if (found != variants.end())
        callback(MatchGame::GetBlockSprite(*board, block->Id(), int32_t(found - variants.begin())));
}
void CollectRandomBlock::Describe(TypeDescription<CollectRandomBlock> type) {
    type.Base<CollectBlockDefinition>().Fields<&CollectRandomBlock::variants>();
}
DESCRIBED_TYPE(CollectRandomBlock, "Tarrowby.CollectRandomBlock")

#define COLLECT_DEFINITION(Kind, ...)                                                                                  \
    struct Kind final : CollectBlockDefinition {                                                                       \
        Kind() : CollectBlockDefinition(__VA_ARGS__) {}                                                                \
        static void Describe(TypeDescription<Kind> type) { type.Base<CollectBlockDefinition>(); }                      \
    };                                                                                                                 \
    DESCRIBED_TYPE(Kind, "Tarrowby." #Kind)

COLLECT_DEFINITION(CollectAnyBlock, "Block")
COLLECT_DEFINITION(CollectBombBreakerBlock, "BombBreaker")
COLLECT_DEFINITION(CollectComboBreakers, "ComboBreak")
COLLECT_DEFINITION(CollectLineBreakerBlock, "LineBreaker")
COLLECT_DEFINITION(CollectRainbowBlock, "RainbowBreaker", "RainbowVariant")
COLLECT_DEFINITION(CollectSeekerBlockDefinition, "SeekerBreaker")
COLLECT_DEFINITION(CollectXBreakerBlock, "XBreaker")

// --- Other tasks ---

bool CompleteIslandDefinition::OnCompare(int32_t value) const {
    // Without a level model no goal passes, so Refresh leaves the lists empty and the definition
    // is unavailable.
    const ILevelProgression *map =
        ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->GetModel(WorldType::DEFAULT);
    // Keeps just the last level of the episode the player is in. If level 23 is unlocked and its
    // episode ends at 30, the goal 30 passes, while 20 and 40 are dropped.
    return map && value == map->GetLastEpisodeLevelFromLevel(map->UnlockedLevel());
}
void CompleteIslandDefinition::Describe(TypeDescription<CompleteIslandDefinition> type) {
    type.Base<BaseDailySpecialsDefinition>();
}
DESCRIBED_TYPE(CompleteIslandDefinition, "Tarrowby.CompleteIslandDefinition")

#define PLAIN_DEFINITION(Kind)                                                                                         \
    struct Kind final : BaseDailySpecialsDefinition {                                                                  \
        static void Describe(TypeDescription<Kind> type) { type.Base<BaseDailySpecialsDefinition>(); }                 \
    };                                                                                                                 \
    DESCRIBED_TYPE(Kind, "Tarrowby." #Kind)

PLAIN_DEFINITION(AdvanceChefMasteryDefinition)
PLAIN_DEFINITION(CollectStarsDefinition)
PLAIN_DEFINITION(CraftRecipeDefinition)
PLAIN_DEFINITION(UnlockLevelDefinition)

}
