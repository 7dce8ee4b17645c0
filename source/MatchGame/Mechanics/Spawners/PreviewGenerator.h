#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct PreviewGeneratorSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> blocksWithPreviews;
    static void Describe(TypeDescription<PreviewGeneratorSettings> type);
};

struct PreviewGeneratorState {
    // Whether the board has ever had a carrier, one of the blocksWithPreviews. If not, none is searched for.
    bool hasCarriers = false;
};

// Decides in advance which block a carrier will release, and puts it inside the carrier: there the player sees it, and
// the mechanic that releases it finds it. New previews don't count as changes, so Apply always returns false.
class PreviewGenerator final : public MechanicOf<PreviewGeneratorSettings, PreviewGeneratorState>,
                               public Mechanic::ICreateBlockObserver,
                               public Mechanic::IUpdateBlockObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(Queue &queue) override { TryGeneratePreviews(queue); }
    bool Apply(Queue &queue) override;
    void OnCreateBlock(BlockModel &block, bool addedToCube) override { OnUpdateBlock(block); }
    void OnUpdateBlock(BlockModel &block) override;

private:
    void TryGeneratePreviews(Queue &queue);
    // Returns whether the carrier has got a preview.
    bool GeneratePreview(BlockModel &carrier);
    void SettleColors(BlockModel &preview, const BlockData &data);

    Blocks activeBlocks;
    std::vector<int32_t> randomIndexList;
};

}
