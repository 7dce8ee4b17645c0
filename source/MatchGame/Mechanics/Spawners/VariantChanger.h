#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct VariantChangerSettings : MechanicSettings {
    struct VariantChangeData {
        int32_t fromVariantIndex = 0;
        int32_t toVariantIndex = 0;
        static void Describe(TypeDescription<VariantChangeData> type);
    };

    // The kinds of blocks that recolour the piece in their cell. `depthId` is the piece's depth, not theirs.
    std::vector<Ref<BlockDefinition>> variantChangers;
    // The later of two entries for one colour counts.
    std::vector<VariantChangeData> changeData;
    std::vector<Ref<BlockDefinition>> blockerBlacklist;
    Ref<Norvex::View> effectView;
    Ref<Norvex::AnimatorViewParameter> animScaleOut;
    Ref<Norvex::AnimatorViewParameter> animScaleIn;
    static void Describe(TypeDescription<VariantChangerSettings> type);
};

// Gives the matchable block on each changer its next colour, at every Apply.
class VariantChanger final : public MechanicOf<VariantChangerSettings>, public Mechanic::IDirtyBoardObserver {
public:
    using VariantChangeData = VariantChangerSettings::VariantChangeData;
    using MechanicOf::MechanicOf;

    void Initialize() override { OnDirtyBoard(); }
    bool Apply(Queue &queue) override;
    void OnDirtyBoard() override { isEnabled = !ActiveChangers().empty(); }

private:
    const Blocks &ActiveChangers();
    // Returns null for a block that stays as it is.
    const VariantDefinition *NextVariantOf(BlockModel &block) const;

    Blocks activeChangers;
};

}
