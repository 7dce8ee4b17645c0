#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct DisplayCaseSettings : MechanicSettings {
    // The kind of block whose effect is shown at each refill, if enableDisplayCaseSpawnEffect is set.
    Ref<BlockDefinition> displayCaseBlockDefinition;
    std::vector<Ref<BlockDefinition>> displayCases;
    // The damage of each hit on a case.
    int32_t damage = 0;
    // Whether a worn-out case leaves a last block in its cell.
    bool spawnOnFinalBreak = false;
    // True hits a case when its content is destroyed; false hits it at each refill.
    bool breakWhenBlockInsideBroken = false;

    Ref<Norvex::AnimatorViewParameter> animScaleIn;
    Ref<EffectorControllerDefinition> finalBreakEffect;
    Ref<Norvex::AnimatorViewParameter> animHitBounce;
    static void Describe(TypeDescription<DisplayCaseSettings> type);
};

struct DisplayCaseState {
    BlockList activeDisplayCases;
    // The keys of the cases whose content was destroyed since the last step.
    std::vector<int32_t> allowDisplayCaseBreak;
    void Visit(KeptBlocks &kept) { kept.Same(activeDisplayCases); }
};

// Puts a new block into each empty display case, until the case is worn out. The block comes from the factory that the
// case's FactoryId names, or else has one of the board's colours. Cases whose data field Active is 0 are skipped.
class DisplayCase final : public MechanicOf<DisplayCaseSettings, DisplayCaseState>,
                          public Mechanic::IBreakBlockObserver,
                          public Mechanic::IDirtyBoardObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override { OnDirtyBoard(); }
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnDirtyBoard() override;

private:
    BlockModel *CaseAt(const Vector2Int &gridKey) const;
    Vector3Int ContentKey(const BlockModel &displayCase) const { return {displayCase.GridKey(), Depth()}; }
    bool IsContentGone(const BlockModel &displayCase) const;
    void NoteContentBreak(BlockModel &displayCase, const BlockModel &target);

    // Does one step of a case, and returns whether anything has changed. Commands that are played for all cases side by
    // side go to `together`. The effect of a final hit goes to `queue`, and is played before `together`.
    bool Step(BlockModel &displayCase, Queue &together, Queue &queue);
    bool Refill(const BlockModel &displayCase, Queue &together);
    const BlockModelFactoryDefinition *FactoryOf(const BlockModel &displayCase) const;
    bool Hit(BlockModel &displayCase, bool isFinal, Queue &together, Queue &queue);

    // A copy of the list of cases, since the list itself changes when cases are hit.
    BlockList visited;
};

}
