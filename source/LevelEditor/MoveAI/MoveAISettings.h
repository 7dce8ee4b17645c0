#pragma once

#include "LevelEditor/Plugins/PexlarFuncRPC.h"
#include "MatchGame/Board/BlockDefinition.h"

#include <array>
#include <memory>

namespace LevelEditor {

class MoveAI;

// What a move is judged by.
enum class MoveQuality : int32_t {
    // Blocks and modifiers that were hit, but not towards a goal.
    BlocksBroken,
    // Goal items that were collected, and hits that bring them closer to that.
    CollectedGoals,
    // Specials that were made.
    CreatedBlocks,
    // Specials that came to lie side by side.
    CreatedCombos,
    // How far collectibles have come towards their collectors.
    BoardDifferential,
    Count
};
using MoveQualities = std::array<float, size_t(MoveQuality::Count)>;

// What the move AI plays for, and how well. Blocks and modifiers are matched by name.
class MoveAISettings : public MatchGame::NamedAsset {
public:
    // How well the AI plays. The settings of each value are in `aiQualitySettings`, in this order.
    enum class AIQuality : int32_t {
        High,
        Medium,
        Low,
        // Any legal move.
        Random,
        // Stands for defaultAiQuality. Callers have to replace it.
        UseBaseDef
    };
    // How a tap reaches the board.
    enum class SingleTapBreakerTrigger : int32_t {
        // Sends the tap as a swap of the cell with itself.
        SwapInput,
        SingleTapInput,
        DoubleTapInput
    };

    // A block or modifier, and what it is worth.
    struct TargetInfo {
        Ref<MatchGame::NamedAsset> targetDefinition;
        // The variants that these values apply to. An empty list stands for all.
        std::vector<int32_t> targetVariants;
        // What a move gains by hitting or creating this target. Also tells how much the target hinders a collectible
        // above it.
        float baseWeight = 1;
        // The value of a piece that is collected for a goal.
        float goalWeight = 1;
        // The factor for the value of hitting an oven that will release this block. Only a factor below 1 has an
        // effect, and only while no goal asks for the block.
        float badBlockMultiplier = 1;
        // Whether specials break blocks of this kind. The more of the board is covered by kinds that they don't break,
        // the less combos are worth.
        bool affectedByBreakers = true;
        // Blocks that also count as hit when this target is hit in the same cell.
        std::vector<Ref<MatchGame::BlockDefinition>> dependentBlockTargets;

        TargetInfo Clone() const { return *this; }
        bool CountsVariant(int32_t variant) const {
            return targetVariants.empty() || std::ranges::count(targetVariants, variant) > 0;
        }
        static void Describe(TypeDescription<TargetInfo> type);
    };

    // Two specials that do something together, in any order.
    struct ComboInfo {
        Ref<MatchGame::NamedAsset> breakerDefinition1;
        Ref<MatchGame::NamedAsset> breakerDefinition2;
        // The value of a move that places the two specials side by side.
        float createdQuality = 0;
        // Whether it matters which of the two specials is moved onto the other. If so, both ways are tried.
        bool asymmetricalBehavior = true;

        static void Describe(TypeDescription<ComboInfo> type);
    };

    // Makes some qualities of a move count more, and others less, until a certain share of the level's moves has been
    // used.
    struct StrategyInfo {
        struct QualityMultiplier {
            MoveQuality qualityType = MoveQuality::BlocksBroken;
            float multiplier = 1;
            static void Describe(TypeDescription<QualityMultiplier> type);
        };

        std::string name;
        // The share of the level's moves up to which the strategy applies.
        float moveCompletePct = 0;
        std::vector<QualityMultiplier> multipliers;

        // Returns the multiplier for each quality. If there are several for one, the last is used.
        MoveQualities GenerateMultiplierLookup() const;
        static void Describe(TypeDescription<StrategyInfo> type);
    };

    // Blocks that are rated in ways of their own. Each of these may be null.
    struct PerBlockDefinitions {
        // A block that creates other blocks when it breaks.
        Ref<MatchGame::BlockDefinition> lavaCakeDefinition;
        // A block that has to reach a collector.
        Ref<MatchGame::BlockDefinition> collectibleDefinition;
        Ref<MatchGame::BlockDefinition> collectorDefinition;
        Ref<MatchGame::BlockDefinition> portalInletDefinition;
        Ref<MatchGame::BlockDefinition> conveyorDefinition;

        static void Describe(TypeDescription<PerBlockDefinitions> type);
    };

    // How well one AIQuality plays.
    struct AIQualitySettings {
        std::string name;
        // The share of the possible moves that are tried, but at least minMoves. If both are 0, all moves are tried.
        float maxMovesPct = 0;
        int32_t minMoves = 0;
        // The number of cascades after which the AI stops simulating a move.
        int32_t cascadeBreakNum = 4;
        // The strategies in the order of a level's moves: each is used up to its moveCompletePct, then the next one.
        std::vector<StrategyInfo> strategy;

        const StrategyInfo *FindStrategy(float moveCompletePct) const;
        static void Describe(TypeDescription<AIQualitySettings> type);
    };

    // The match rules that these settings are for. Nothing reads this field.
    Ref<DataAsset> matchDef;
    AIQuality defaultAiQuality = AIQuality::Medium;
    // The largest number of moves in a game.
    int32_t maxMoves = 100;
    // The number of moves that a search over several frames tries in each frame; in the first, one less. 0 means all
    // moves at once.
    int32_t asyncGetMoveBatchNum = 5;
    SingleTapBreakerTrigger singleTapBreakerTrigger = SingleTapBreakerTrigger::SwapInput;
    std::vector<TargetInfo> boardElementTargets;
    // The values of created specials. Only their definition and base weight are used.
    std::vector<TargetInfo> createdBreakerQuality;
    std::vector<ComboInfo> comboQuality;
    std::vector<AIQualitySettings> aiQualitySettings;
    // Multiplies the value of collected goal items if the move wins the level.
    float levelCompletionMultiplier = 10;
    // Multiplies the value of a hit on a goal's block that doesn't collect the block yet.
    float intermediateGoalBreakMultiplier = 0.75F;
    PerBlockDefinitions perBlockDefinitionHelpers;
    // Called with (std::shared_ptr<MoveAI::TargetInfoInjectParam>), and may change the targets of a board. Hooks run on
    // the main thread, so a game with this hook must be played there.
    PexlarFuncRPC injectTargetInfoOverrideRPC;

    // Creates a move AI with these settings, which must outlive the AI.
    std::unique_ptr<MoveAI> Create() const;

    static void Describe(TypeDescription<MoveAISettings> type);
};

}
