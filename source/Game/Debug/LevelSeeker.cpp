/*
 * Searches outwards from the player's level for one that has the chosen block and goal, loading
 * the definitions one after another in a routine. One button serves both steps: without a target a
 * click starts the search, and with one it jumps there. The routine and the form share that button
 * and seekLevelTarget. For this reason each change of a choice stops the routine and clears the
 * target before the button is offered again.
 */
#include "Game/Debug/LevelSeeker.h"

#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Debug/LevelCheats.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/UI/Validators/ValidatorRules.h"
#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Board/BoardModel.h"

#include "Engine/Services/AsyncService.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace Tarrowby {

using MatchGame::NameId;

// --- What can be looked for ---

static const MatchGame::BoardDefinition *UsualBoard() {
    const auto *const payload = FindFeature<ILevelDataPayload>();
    return payload ? payload->DefaultBoardDefinition() : nullptr;
}

// Returns `first`, then the names of the assets, sorted.
template <typename Assets>
static std::vector<std::string> NamesOf(const Assets &assets, std::string_view first) {
    std::vector<std::string> names;
    for (const auto &asset : assets)
        if (asset)
            names.push_back(asset->Name());
    std::ranges::sort(names);
    names.insert(names.begin(), std::string(first));
    return names;
}

// Without a board there are no blocks to offer, and the list holds only NOT_APPLICABLE.
static std::vector<std::string> BlockNames() {
    const auto *const board = UsualBoard();
    return NamesOf(board ? board->blockDefinitions : std::vector<Ref<MatchGame::BlockDefinition>>(),
                   LevelSeeker::NOT_APPLICABLE);
}

// Empty if there is no board or the block is unknown, as with NOT_APPLICABLE. A known block gives
// at least ANY_VARIANT, so callers can tell from an empty list that there is no variant to choose.
static std::vector<std::string> VariantNames(const std::string &blockName) {
    const auto *const board = UsualBoard();
    if (!board)
        return {};
    const auto block = std::ranges::find_if(board->blockDefinitions,
                                            [&](const auto &known) { return known && known->Name() == blockName; });
    if (block == board->blockDefinitions.end())
        return {};
    return NamesOf((*block)->VariantDefinitions(), LevelSeeker::ANY_VARIANT);
}

bool LevelSeeker::LevelHasBlock(const MatchGame::AbstractLevelDefinition &level, std::string_view block,
                                std::string_view blockVariant) {
    const auto state = level.ActiveBoardState();
    if (!state)
        return false;
    const NameId name(block), variant(blockVariant);
    bool isFound = false;
    state->CreateBoardModel(0)->ForEachBlock([&](const MatchGame::BlockModel &placed) {
        // The visit goes on after a match, so the result is kept and the later blocks are no
        // longer compared. One matching layer among the block's variants is enough.
        isFound = isFound ||
                  (placed.name == name &&
                   (blockVariant == ANY_VARIANT ||
                    std::ranges::any_of(placed.variants, [&](const auto &layer) { return layer.name == variant; })));
    });
    return isFound;
}

bool LevelSeeker::LevelHasBlockGoal(const MatchGame::AbstractLevelDefinition &level, std::string_view blockName,
                                    std::string_view blockVariant) {
    const auto state = level.ActiveBoardState();
    if (!state)
        return false;
    const auto counts = [&](const MatchGame::BlockDetector::Block &counted) {
        if (!counted.definition || counted.definition->Name() != blockName)
            return false;
        // A goal that counts any variant also fits a search for one particular variant.
        if (counted.anyVariant || blockVariant == ANY_VARIANT)
            return true;
        // The goal holds only an index. If the block has no variant for it, the entry does not
        // match.
        const auto *const variant = counted.definition->TryGetVariant(counted.variantIndex);
        return variant && variant->Name() == blockVariant;
    };
    return std::ranges::any_of(std::as_const(state->blockGoalSet).Goals(), [&](const MatchGame::BlockGoal &goal) {
        return goal.blockDetector && std::ranges::any_of(goal.blockDetector->blocks, counts);
    });
}

// A kind that is not wanted counts as met, and if both are wanted, one level must have both. With
// neither wanted each level would fit, which SeekLevel() rules out before it starts.
bool LevelSeeker::Fits(const MatchGame::AbstractLevelDefinition &level) const {
    return (!block.IsWanted() || LevelHasBlock(level, block.block, block.variant)) &&
           (!blockGoal.IsWanted() || LevelHasBlockGoal(level, blockGoal.block, blockGoal.variant));
}

// --- Search form ---

void LevelSeeker::AddTo(const DebugForm &box) {
    // Comes first, because a running search would go on writing to the button and the target that
    // are set anew below.
    StopSeekLevel();
    block = blockGoal = {};
    isBidirectional = false;
    seekLevelTarget = -1;
    box.Text("Jump to next level with:");
    AddKind(box, "Block:", "seekBlock", &LevelSeeker::block);
    AddKind(box, "Block Goal:", "seekBlockGoal", &LevelSeeker::blockGoal);
    // The world is fixed when the rows are built. The reference in the field's callback stays
    // valid after this method, as the list is static.
    const auto &world = LevelCheats::worlds.at(size_t(LevelCheats::GetWorldTypeDropdownSelectedIndex()));
    worldType = world.type;
    box.Field("World Type:", [&world] { return world.label; });
    box.Switch(
        "Bidirectional Search", [this] { return isBidirectional; },
        [this](bool is) {
            isBidirectional = is;
            OnSearchParamChanged();
        });
    seekLevelButton =
        box.Button(SELECT_SEARCH_PARAMETERS, [this, box] { OnSeekLevelClicked(box); }, {.name = "seekLevelBtn"});
    // Stays unusable until a choice changes and OnSearchParamChanged() enables it.
    seekLevelButton.SetUsable(false);
}

// The pointer to member lets the same two rows serve both the block and the goal. The name links
// them: "seekBlock" refreshes "seekBlockVariant".
void LevelSeeker::AddKind(const DebugForm &box, std::string_view caption, const std::string &name,
                          Kind LevelSeeker::*kind) {
    box.Choice(
        caption, &BlockNames, [this, kind] { return (this->*kind).block; },
        [this, kind](const std::string &chosen) {
            // A new block drops the old variant, which the new one may not have.
            this->*kind = {chosen, VariantNames(chosen).empty() ? "" : std::string(ANY_VARIANT)};
            OnSearchParamChanged();
        },
        {.name = name, .refreshes = {name + "Variant"}});
    const auto variants = [this, kind] { return VariantNames((this->*kind).block); };
    box.Choice(
        "Variant:", variants, [this, kind] { return (this->*kind).variant; },
        [this, kind](const std::string &chosen) {
            (this->*kind).variant = chosen;
            OnSearchParamChanged();
        },
        {.name = name + "Variant", .usable = [variants] { return !variants().empty(); }});
}

void LevelSeeker::Show(std::string_view status, bool isUsable) const {
    seekLevelButton.Show(status);
    seekLevelButton.SetUsable(isUsable);
}

void LevelSeeker::OnSearchParamChanged() {
    StopSeekLevel();
    // Without this, the next click would jump to the level found for the earlier choices.
    seekLevelTarget = -1;
    Show("Search", true);
}

// The level before which the search ends. The levels of the rainbow run repeat, so there the search looks at each of
// them once.
static int32_t EndOf(const ILevelProgression &progression, int32_t type, int32_t first) {
    // For a run at level 12 with 50 levels in the config, the end is 62, so levels 12 to 61 are
    // looked at.
    const auto *const levels = FindConfig<LevelMappingConfig>();
    return type == WorldType::RAINBOW_RUN && levels ? first + int32_t(levels->RainbowRunProgression.size())
                                                    : progression.MaxLevel();
}

void LevelSeeker::OnSeekLevelClicked(const DebugForm &box) {
    const auto *const progression = FindFeature<ILevelProgressionManager>();
    if (!progression || seekLevelTarget < 1)
        return SeekLevel();
    // The run needs its own method, since ProcessNewUnlockedLevel() would first take the player
    // back to the main map.
    const auto jump =
        worldType == WorldType::RAINBOW_RUN ? &LevelCheats::EnterRainbowRun : &LevelCheats::ProcessNewUnlockedLevel;
    // The level is copied, because the jump may run two seconds later, when the form has been
    // closed.
    LevelCheats::AfterLevel([jump, level = seekLevelTarget] { jump(level); });
    box.Close();
}

// --- The search ---

void LevelSeeker::StopSeekLevel() {
    // The destructor calls this too: the routine uses this object across frames and must not
    // outlive it.
    seekLevelCo.Stop();
    seekLevelCo = nullptr;
}

void LevelSeeker::SeekLevel() {
    StopSeekLevel();
    if (!block.IsWanted() && !blockGoal.IsWanted())
        return Show(SELECT_SEARCH_PARAMETERS, false);
    Show("Finding level...", false);
    seekLevelCo = Norvex::Services::Async()->StartRoutine(SeekLevel(worldType, isBidirectional));
}

// Starts at the unlocked level of the given world, which need not be the current one. Without a
// model for it the loop is never entered, and the button reports that nothing was found.
Routine LevelSeeker::SeekLevel(int32_t type, bool goesBackToo) {
    const auto *const worlds = FindFeature<ILevelProgressionManager>();
    const ILevelProgression *const progression = worlds ? worlds->GetModel(type) : nullptr;
    const int32_t first = progression ? progression->UnlockedLevel() : 0;
    const int32_t end = progression ? EndOf(*progression, type, first) : 0;
    // With a start at 40 and an end of 43, a search both ways looks at 40, then 39 and 41, then 38
    // and 42, and from there only downwards to 1. A search forwards stops after 42.
    for (int32_t distance = 0; progression; ++distance) {
        std::vector<int32_t> candidates;
        // At distance 0 both directions mean the same level, so only the forward one is taken.
        // Later the lower level is checked first and wins if both fit.
        if (goesBackToo && distance > 0 && first - distance > 0)
            candidates.push_back(first - distance);
        if (first + distance < end)
            candidates.push_back(first + distance);
        if (candidates.empty())
            break;
        seekLevelButton.Show("Checking level " + ToText(candidates.front()) +
                             (candidates.size() > 1 ? " and " + ToText(candidates.back()) : ""));
        // Gives the new caption a frame to appear before the loading starts.
        co_await NextFrame();
        for (const int32_t level : candidates) {
            const auto definition =
                AssetServiceExtensions::LoadLevelDefinition<LevelDefinition>(progression->GetLevelBundleMapping(level));
            co_await definition;
            if (!definition->Value() || !Fits(*definition->Value()))
                continue;
            // The jump works on the current world only. A find in another world is therefore just
            // named, with no target and an unusable button.
            const bool isHere = type == worlds->Type();
            seekLevelTarget = isHere ? level : -1;
            Show(Format(isHere ? "Jump to {0}" : "Found on level {0}", level), isHere);
            co_return;
        }
    }
    Show("Level not found", false);
}

}
