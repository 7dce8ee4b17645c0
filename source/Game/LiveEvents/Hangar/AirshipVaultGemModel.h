#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultGemModel.h"

namespace Tarrowby {

// The Hangar: the sale of one airship for a while. It ends once the airship is bought.
class AirshipVaultGemModel final : public AbstractGemModel, public IAirshipVaultGemModel {
public:
    bool IsActive() const override { return AbstractGemModel::IsActive() && TimeLeft() > 0; }
    // How often the popup has opened by itself.
    int32_t NumShown() const { return GetStateData<int32_t>("numShown", 0); }
    void SetNumShown(int32_t count) { SetStateData("numShown", count); }
    // In seconds; 0 if the start or the end is open.
    int64_t TotalDuration() const;
    void Complete();

    static void Describe(TypeDescription<AirshipVaultGemModel> type);
};

}
