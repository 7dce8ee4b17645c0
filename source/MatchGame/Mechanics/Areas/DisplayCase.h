#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct DisplayCaseSettings : MechanicSettings {
    // The kind whose effect shows a refill, where the configuration wants one.
    Ref<BlockDefinition> displayCaseBlockDefinition;
    std::vector<Ref<BlockDefinition>> displayCases;
    // Of each hit on a case.
    int32_t damage = 0;
    // It is refilled even when the hit that goes with that destroys it.
    bool spawnOnFinalBreak = false;
    // It is hit when its content was destroyed, and not for every refill.
    bool breakWhenBlockInsideBroken = false;

    Ref<Norvex::AnimatorViewParameter> animScaleIn;
    Ref<EffectorControllerDefinition> finalBreakEffect;
    Ref<Norvex::AnimatorViewParameter> animHitBounce;
    static void Describe(TypeDescription<DisplayCaseSettings> type);
};

struct DisplayCaseState {
    BlockList activeDisplayCases;
    // The keys of those whose content was destroyed since the last step.
    std::vector<int32_t> allowDisplayCaseBreak;
    void Visit(KeptBlocks &kept) { kept.Same(activeDisplayCases); }
};

// Cases that keep their cell filled at the mechanic's depth, and wear out by that. What comes is one of the board's
// colours, or what the factory makes that the case's FactoryId names. One whose Active is 0 rests.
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

    // What all cases do is shown together; their final effects go to the queue before that.
    bool Step(BlockModel &displayCase, Queue &together, Queue &queue);
    bool Refill(const BlockModel &displayCase, Queue &together);
    const BlockModelFactoryDefinition *FactoryOf(const BlockModel &displayCase) const;
    bool Hit(BlockModel &displayCase, bool isFinal, Queue &together, Queue &queue);

    // A hit changes the list of cases.
    BlockList visited;
};

}
