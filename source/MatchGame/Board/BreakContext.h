#pragma once

#include "MatchGame/Board/BlockModel.h"
#include "MatchGame/Board/Cells.h"

#include <optional>

namespace MatchGame {

// What the combo of two specials tells the morph effect that it sets off.
struct MorphEffectContext {
    bool enableMorphBreakParallel = false;
    bool breakInParallel = false;
    bool altMorphBehavior = false;
};

// One hit on a block, from its cause to what it yields. A mechanic fills in target and cause, the simulator checks and
// performs the break, and the block writes back goals and score. Observers may change it on the way: the order of the
// mechanics matters.
//
// It is plain data and lasts for a turn. Copy it freely; who keeps one over a turn names it as kept (see Mechanic.h).
class BreakContext {
public:
    enum class Type : int32_t { Normal, Match, Combo, Single, Special };

    // How the block that caused a break was at that time.
    struct Instigator {
        NameId name;
        int32_t variantIndex = -1;
        bool hasColor = false;
        TurnList<BlockDataField> dataFields;
        Vector3Int cubeKey;
        int32_t blockModelKey = 0;

        // None takes back everything.
        void Set(const BlockModel *block);
        void ForceVariant(int32_t index) { variantIndex = index, hasColor = true; }
    };

    struct ModifierGoalToCollect {
        NameId name;
        int32_t variantIndex;
        int32_t count;
    };

    static constexpr Vector3Int invalidCubeKey = Vector3Int::Filled(-1);

    // Where it hits. The simulator finds the cell for a target, and the target for a cell.
    BlockModel *target = nullptr;
    Vector3Int targetCubeKey = invalidCubeKey;

    // The cause.
    Instigator instigator;
    // The other partner of a combo.
    Instigator secondaryInstigator;
    Type type = Type::Normal;
    Type instigatorType = Type::Normal;
    int32_t matchId = -1;
    TurnList<Vector3Int> matchPositions;
    Vector2Int comboWithGridKey;
    int32_t comboVariantIndex = -1;
    int32_t targetColorIndex = -1;
    std::optional<MorphEffectContext> morphEffectContext;

    // What it does, and what it must pass.
    int32_t damage = 1;
    // A property that the target must have, or its tile in its place.
    Properties::Key propertyCheck = Properties::Key::None;
    Properties::Key neighborPropertyCheck = Properties::Key::None;
    bool skipTilePropertyCheck = false;
    // Hits variants of any colour.
    bool skipInstigatorVariantCheck = false;
    bool passProtectedBlockKeysCheck = false;
    bool passProtectedBlockKeysInstigatorCheck = false;
    bool disableBreakEffector = false;
    bool forceBreakEffector = false;
    // The variant for the break effector and for the effect; -1 for the block's own.
    int32_t effectorVariant = -1;
    int32_t effectVariant = -1;
    // Afterwards a fresh block of the same kind and colour, or of another kind, takes the cell.
    bool cloneAndBreak = false;
    const BlockDefinition *replaceCloneBlockDefinition = nullptr;

    // Filled in when the break is performed.
    uint32_t viewOrderId = 0;
    const BlockDefinition *targetDefinition = nullptr;
    const VariantDefinition *targetVariant = nullptr;
    uint64_t variantDisplayFlag = 0;
    Vector2Int dooberGridKey;
    Vector2Int dooberGridSize = Vector2Int::One;

    // What it yields.
    int32_t score = 0;
    bool disableScoring = false;
    int32_t scoreColorOverride = -2;
    // Before the hit: goals are wanted. Afterwards: there are some.
    bool collectGoals = true;
    int32_t numGoalsToCollect = 0;
    int32_t numGoalsAbsorbed = 0;
    int32_t numSecondaryGoalsToCollect = 0;
    int32_t numStatsToAdd = 0;
    int32_t numCloneCollect = 0;
    uint32_t cloneCollectDelay = 0;
    TurnList<ModifierGoalToCollect> modifierGoalsToCollect;

    // How it is shown. Delays are in milliseconds; -1 as a view shows none; for the sound -1 plays none and -2 the
    // block's own.
    int32_t viewIndex = 0;
    uint32_t breakDelay = 0;
    uint32_t postProcessDelay = 0;
    bool parallel = true;
    bool showEffectView = true;
    bool showTemplateBreakView = true;
    bool recreateBlock = true;
    bool discardImmediately = false;
    bool waitForBreakAnim = false;
    bool centerScoreText = false;
    bool changeSortingOrder = false;
    int32_t sortingOrder = 0;
    int32_t overrideBreakSoundIndex = -2;
    const Norvex::AnimatorViewParameter *animKeyBreak = nullptr;
    const Norvex::AnimatorViewParameter *animKeyRecreate = nullptr;
    const Norvex::AnimatorViewParameter *animRecreate = nullptr;
    const Norvex::VibrationDefinition *vibrationDefinition = nullptr;

    // Asked before the hit: whether it takes all that is left of the target.
    bool TargetIsCompletelyBroken() const { return damage >= target->GetHp(true); }
    void AddModifierGoalToCollect(const ModifierVariant &modifier, int32_t count);
    // For a break that this one caused: its target becomes the instigator.
    void ChainInstigator(const BreakContext &cause);

    // After the board was cloned: the same hit there, on the block that stands on the target's cell.
    void MoveTo(BoardModel &board, const BoardModel &source);
    // Copies its lists into another memory, with which they last from now on.
    void KeepListsIn(BoardMemory &memory);
};

}
