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
        // The colour of all new blocks. With -1 each has a random one, or keeps its own.
        int32_t overrideIndex = -1;
        bool randomColor = false;
        // The rule holds only while this does, if there is one.
        Ref<Norvex::AssetValidator> validator;
        static void Describe(TypeDescription<BlockDefinitionMap> type);
    };

    std::vector<BlockDefinitionMap> replaceBlocks;
    static void Describe(TypeDescription<BlockReplacementsSettings> type);
};

// Exchanges kinds of blocks for others when the level starts. The new ones keep the look and the modifiers.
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
