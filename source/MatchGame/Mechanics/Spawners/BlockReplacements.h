#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace Norvex {
class AssetValidator;
}

namespace MatchGame {

struct BlockReplacementsSettings : MechanicSettings {
    struct BlockDefinitionMap {
        Ref<BlockDefinition> definition;
        Ref<BlockDefinition> replacement;
        // The colour of all new blocks. With -1, each has a random one if randomColor is set, or else that of the old
        // block.
        int32_t overrideIndex = -1;
        bool randomColor = false;
        // If set, the rule only applies while this is valid.
        Ref<Norvex::AssetValidator> validator;
        static void Describe(TypeDescription<BlockDefinitionMap> type);
    };

    std::vector<BlockDefinitionMap> replaceBlocks;
    static void Describe(TypeDescription<BlockReplacementsSettings> type);
};

// Replaces kinds of blocks by others when the level starts. The new blocks keep the look and the modifiers.
class BlockReplacements final : public MechanicOf<BlockReplacementsSettings> {
public:
    using BlockDefinitionMap = BlockReplacementsSettings::BlockDefinitionMap;
    using MechanicOf::MechanicOf;

    void Finalize(Queue &queue) override;
    bool Apply(Queue &) override { return false; }

private:
    void Replace(const BlockModel &old, const BlockDefinitionMap &rule);
};

}
