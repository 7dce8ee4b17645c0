#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct PreviewGeneratorSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> blocksWithPreviews;
    static void Describe(TypeDescription<PreviewGeneratorSettings> type);
};

struct PreviewGeneratorState {
    // Spares the search on a board that has never had one.
    bool hasCarriers = false;
};

// Decides in advance which block a carrier will hand out, and puts it inside: there the player sees it, and the
// mechanic that releases it finds it. It never reports a change.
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
    // Whether the carrier has got one.
    bool GeneratePreview(BlockModel &carrier);
    void SettleColors(BlockModel &preview, const BlockData &data);

    Blocks activeBlocks;
    std::vector<int32_t> randomIndexList;
};

}
