#pragma once

#include "Game/Achievements/BaseAchievementModel.h"
#include "Game/EventKit/Level/BoardRemaps.h"

namespace Tarrowby {

// Replaces blocks on every board while the achievement is active. Its configuration names the BlockRemappingDefinition
// that tells which.
class BlockSwapperModel final : public BaseAchievementModel {
public:
    static constexpr std::string_view BLOCK_SWAP_SET = "blockSwapSet";
    static constexpr std::string_view RAINBOW_COMBO_BLOCK_REMAPPING = "RainbowComboBlockRemapping";

    bool CanShowComponents() const override { return false; }
    std::string blockRemappingDefinitionName() const {
        return ConfigData<std::string>(BLOCK_SWAP_SET, std::string(RAINBOW_COMBO_BLOCK_REMAPPING));
    }
    void OnLevelLoad();

    static void Describe(TypeDescription<BlockSwapperModel> type);

protected:
    void InitializeServices() override;
    void AddEventListeners() override;

private:
    template <typename T>
    std::vector<T *> GetComponents() const {
        std::vector<T *> found;
        for (const Owned<DataAsset> &component : Components())
            if (T *fitting = dynamic_cast<T *>(component.get()))
                found.push_back(fitting);
        return found;
    }

    // The definition to use: the first whose name contains the configured name, else the first of all.
    const BlockRemappingDefinition *blockRemappingDefinition = nullptr;
};

}
