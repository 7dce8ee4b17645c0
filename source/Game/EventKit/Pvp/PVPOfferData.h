#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

#include <string>

namespace Tarrowby {

// Something that a competition offers for sale, depending on the player's place and the time that is left.
class PVPOfferData final : public Norvex::IFromObject {
public:
    int32_t NumberOfBuys() const { return numBuys; }
    int32_t HoursRemaining() const { return hoursRemaining; }
    int32_t MaxRank() const { return maxRank; }
    int32_t MinRank() const { return minRank; }
    const std::string &StoreItemID() const { return storeItemId; }
    const std::string &PlayerState() const { return playerState; }

    // A value that is no number reads as 0.
    void FromObject(const Value &value) override;

private:
    int32_t numBuys = 0;
    int32_t hoursRemaining = 0;
    int32_t maxRank = 0;
    int32_t minRank = 0;
    std::string storeItemId;
    std::string playerState;
};

}
