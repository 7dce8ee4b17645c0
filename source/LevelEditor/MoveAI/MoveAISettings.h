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
    // Goal items that were collected, and hits on the way to one.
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
    // What they mean stands in `aiQualitySettings`, in this order.
    enum class AIQuality : int32_t {
        High,
        Medium,
        Low,
        // Any legal move.
        Random,
        // Stands for the settings' own. Callers put that in its place.
        UseBaseDef
    };
    // How a tap reaches the board.
    enum class SingleTapBreakerTrigger : int32_t {
        // As a swap of the cell with itself.
        SwapInput,
        SingleTapInput,
        DoubleTapInput
    };

    // A block or modifier, and what it is worth.
    struct TargetInfo {
        Ref<MatchGame::NamedAsset> targetDefinition;
        // The variants that count; all without one.
        std::vector<int32_t> targetVariants;
        // Of a hit, of a special that is made, and of a cell that lies in a collectible's way.
        float baseWeight = 1;
        // Of one that is collected for a goal.
        float goalWeight = 1;
        // Below 1 for what nobody wants, such as more blockers out of an oven.
        float badBlockMultiplier = 1;
        // Where much of the board isn't, combos are worth less.
        bool affectedByBreakers = true;
        // What counts as hit too when it lies in the same cell.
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
        // Of the two lying side by side.
        float createdQuality = 0;
        // It matters which one is moved onto the other, so both ways are tried.
        bool asymmetricalBehavior = true;

        static void Describe(TypeDescription<ComboInfo> type);
    };

    // What counts more, and what less, up to some point of a level.
    struct StrategyInfo {
        struct QualityMultiplier {
            MoveQuality qualityType = MoveQuality::BlocksBroken;
            float multiplier = 1;
            static void Describe(TypeDescription<QualityMultiplier> type);
        };

        std::string name;
        // The share of the moves that are used.
        float moveCompletePct = 0;
        std::vector<QualityMultiplier> multipliers;

        // The last one counts where several are for one quality.
        MoveQualities GenerateMultiplierLookup() const;
        static void Describe(TypeDescription<StrategyInfo> type);
    };

    // Kinds that are looked at in ways of their own. Any may be missing.
    struct PerBlockDefinitions {
        // Brings other blocks when it breaks.
        Ref<MatchGame::BlockDefinition> lavaCakeDefinition;
        // Has to come to a collector.
        Ref<MatchGame::BlockDefinition> collectibleDefinition;
        Ref<MatchGame::BlockDefinition> collectorDefinition;
        Ref<MatchGame::BlockDefinition> portalInletDefinition;
        Ref<MatchGame::BlockDefinition> conveyorDefinition;

        static void Describe(TypeDescription<PerBlockDefinitions> type);
    };

    // One level of play.
    struct AIQualitySettings {
        std::string name;
        // How many of the moves are tried: a share, but no fewer than the least. With 0 for both it's all of them.
        float maxMovesPct = 0;
        int32_t minMoves = 0;
        // A move is followed for so many cascades.
        int32_t cascadeBreakNum = 4;
        // The first one counts whose share isn't passed.
        std::vector<StrategyInfo> strategy;

        const StrategyInfo *FindStrategy(float moveCompletePct) const;
        static void Describe(TypeDescription<AIQualitySettings> type);
    };

    // The rules that they are for. Nothing reads it.
    Ref<DataAsset> matchDef;
    AIQuality defaultAiQuality = AIQuality::Medium;
    // The longest game.
    int32_t maxMoves = 100;
    // A search that may take its time rests for a frame before every so many moves; 0 for never.
    int32_t asyncGetMoveBatchNum = 5;
    SingleTapBreakerTrigger singleTapBreakerTrigger = SingleTapBreakerTrigger::SwapInput;
    std::vector<TargetInfo> boardElementTargets;
    // Only their definition and base weight count.
    std::vector<TargetInfo> createdBreakerQuality;
    std::vector<ComboInfo> comboQuality;
    std::vector<AIQualitySettings> aiQualitySettings;
    // For what a move collects that wins the level.
    float levelCompletionMultiplier = 10;
    // For a hit on a goal's block that doesn't collect it yet.
    float intermediateGoalBreakMultiplier = 0.75F;
    PerBlockDefinitions perBlockDefinitionHelpers;
    // (std::shared_ptr<MoveAI::TargetInfoInjectParam>): may change the targets of a board. Hooks belong to the main
    // thread, and so do games with one.
    PexlarFuncRPC injectTargetInfoOverrideRPC;

    // One that plays by these settings. They must outlast it.
    std::unique_ptr<MoveAI> Create() const;

    static void Describe(TypeDescription<MoveAISettings> type);
};

}
