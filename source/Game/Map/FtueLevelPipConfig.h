#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

enum class FtuePipType : int32_t { BOOSTER, BOARD_PIECE, GAME_MODE, FEATURE };

// The marks on the buttons of levels that bring something new.
class FtueLevelPipConfig final : public Norvex::AbstractConfigRoot {
public:
    struct FtuePipData {
        int32_t levelNumber = 0;
        // Keys of texts.
        std::string titleString;
        std::string descriptionString;
        std::string icon;
        std::string variantName;
        int32_t variantViewIndex = 0;
        FtuePipType pipType = FtuePipType::BOOSTER;

        void FromObject(const Value &value);
    };

    bool enabled = false;

    // Always false, whatever the configuration says. The map doesn't use it: it only calls TryGetPipData.
    bool Enabled() const { return false; }
    // Null for a level without a pip.
    const FtuePipData *TryGetPipData(int32_t levelNumber) const { return ftuePipData.Find(levelNumber); }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<FtueLevelPipConfig> type);

private:
    void ReadPips(const List &pips);

    Norvex::ConfigMap<FtuePipData, int32_t> ftuePipData;
};

}
