#pragma once

namespace Tarrowby {

// The event in which won levels stamp a card.
class IStampCardEventGemModel {
public:
    virtual ~IStampCardEventGemModel() = default;
    // That of the card that is being played, or none.
    static const IStampCardEventGemModel *InProgress();

    // The card is full, and still to pay its prize.
    virtual bool HasGrandPriceRewardFlow() const = 0;
};

}
