#pragma once

namespace Tarrowby {

// The event in which won levels stamp a card.
class IStampCardEventGemModel {
public:
    virtual ~IStampCardEventGemModel() = default;
    // The event whose card is being played, or null.
    static const IStampCardEventGemModel *InProgress();

    // Whether the card is full, and its grand prize is still to be paid.
    virtual bool HasGrandPriceRewardFlow() const = 0;
};

}
