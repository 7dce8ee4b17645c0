#pragma once

#include "MatchGame/Board/BlockModel.h"
#include "MatchGame/Board/Cells.h"

#include <optional>

namespace MatchGame {

// Options that the combo of two specials passes to the morph effect that it triggers.
struct MorphEffectContext {
    bool enableMorphBreakParallel = false;
    bool breakInParallel = false;
    bool altMorphBehavior = false;
};

// One hit on a block, with its cause and its results. A mechanic fills in target and cause, the simulator checks and
// performs the break, and the block writes back goals and score. Observers may change the context in between, so the
// order of the mechanics matters.
//
// It is plain data that may be copied freely, and lasts for a turn. Mechanic.h tells how to keep one longer.
class BreakContext {
public:
    enum class Type : int32_t { Normal, Match, Combo, Single, Special };

    // The block that caused a break, as it was at that time.
    struct Instigator {
        NameId name;
        int32_t variantIndex = -1;
        bool hasColor = false;
        TurnList<BlockDataField> dataFields;
        Vector3Int cubeKey;
        int32_t blockModelKey = 0;

        // Copies the fields from the block, or resets them if it is null.
        void Set(const BlockModel *block);
        void ForceVariant(int32_t index) { variantIndex = index, hasColor = true; }
    };

    struct ModifierGoalToCollect {
        NameId name;
        int32_t variantIndex;
        int32_t count;
    };

    static constexpr Vector3Int invalidCubeKey = Vector3Int::Filled(-1);

    // The block that is hit, and its cell. It is enough to set one of them: the simulator finds the other.
    BlockModel *target = nullptr;
    Vector3Int targetCubeKey = invalidCubeKey;

    // The block that caused the break.
    Instigator instigator;
    // The second block of a combo.
    Instigator secondaryInstigator;
    Type type = Type::Normal;
    Type instigatorType = Type::Normal;
    int32_t matchId = -1;
    TurnList<Vector3Int> matchPositions;
    Vector2Int comboWithGridKey;
    int32_t comboVariantIndex = -1;
    int32_t targetColorIndex = -1;
    std::optional<MorphEffectContext> morphEffectContext;

    int32_t damage = 1;
    // A property that the target must have. If the target's tile has a value for it, that counts instead of the block's
    // own.
    Properties::Key propertyCheck = Properties::Key::None;
    Properties::Key neighborPropertyCheck = Properties::Key::None;
    bool skipTilePropertyCheck = false;
    // Whether the break also hits variants of another colour than the instigator's.
    bool skipInstigatorVariantCheck = false;
    bool passProtectedBlockKeysCheck = false;
    bool passProtectedBlockKeysInstigatorCheck = false;
    bool disableBreakEffector = false;
    bool forceBreakEffector = false;
    // The variant for the break effector and for the effect; -1 for the block's own.
    int32_t effectorVariant = -1;
    int32_t effectVariant = -1;
    // Puts a new block on the cell afterwards: of the same kind and colour, or of replaceCloneBlockDefinition.
    bool cloneAndBreak = false;
    const BlockDefinition *replaceCloneBlockDefinition = nullptr;

    // Filled in when the break is performed.
    uint32_t viewOrderId = 0;
    const BlockDefinition *targetDefinition = nullptr;
    const VariantDefinition *targetVariant = nullptr;
    uint64_t variantDisplayFlag = 0;
    Vector2Int dooberGridKey;
    Vector2Int dooberGridSize = Vector2Int::One;

    // The score that the break earns. 0 if a match breaks the block, as the match is scored as a whole.
    int32_t score = 0;
    bool disableScoring = false;
    int32_t scoreColorOverride = -2;
    // Before the hit: whether it may count towards goals. After it: whether there is anything to count.
    bool collectGoals = true;
    int32_t numGoalsToCollect = 0;
    int32_t numGoalsAbsorbed = 0;
    int32_t numSecondaryGoalsToCollect = 0;
    int32_t numStatsToAdd = 0;
    int32_t numCloneCollect = 0;
    uint32_t cloneCollectDelay = 0;
    TurnList<ModifierGoalToCollect> modifierGoalsToCollect;

    // How the break is shown. Delays are in milliseconds; a view or sound of -1 is none, and a sound of -2 the block's
    // own.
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

    // Whether the hit will destroy all that is left of the target. Only valid before the hit.
    bool TargetIsCompletelyBroken() const { return damage >= target->GetHp(true); }
    void AddModifierGoalToCollect(const ModifierVariant &modifier, int32_t count);
    // Makes the target of `cause` the instigator of this break.
    void ChainInstigator(const BreakContext &cause);

    // Moves this hit from the board `source` to its clone `board`. The target becomes the block on the same cell there.
    void MoveTo(BoardModel &board, const BoardModel &source);
    // Copies the lists into the memory, so that they last as long as it does.
    void KeepListsIn(BoardMemory &memory);
};

}
