#pragma once

#include "Game/Achievements/BaseAchievementModel.h"
#include "Game/EventKit/Level/BoardRemaps.h"

namespace Tarrowby {

// Makes blocks of another kind on every board, as long as it lasts. The configuration names the definition.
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
    // In their order.
    template <typename T>
    std::vector<T *> GetComponents() const {
        std::vector<T *> found;
        for (const Owned<DataAsset> &component : Components())
            if (T *fitting = dynamic_cast<T *>(component.get()))
                found.push_back(fitting);
        return found;
    }

    // The first, unless the name of another one contains what is configured.
    const BlockRemappingDefinition *blockRemappingDefinition = nullptr;
};

}
