#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Extra blockers that fall in among the new pieces, from level minLevel on.
class GenericBlockerSpawnerConfig final : public Norvex::AbstractConfigRoot {
public:
    struct SpawnBlockData {
        void FromObject(const Value &value);

        std::string blockType;
        std::string variantType;
        int32_t weight = 0;
    };

    bool enabled = false;
    int32_t minLevel = 0;
    std::vector<SpawnBlockData> spawnBlocksData;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<GenericBlockerSpawnerConfig> type);
};

}
