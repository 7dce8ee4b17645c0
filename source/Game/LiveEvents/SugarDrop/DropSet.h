#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"
#include "Foundation/Signal.h"

#include <optional>
#include <string>
#include <vector>

namespace Tarrowby {

namespace Pegfall {
class BoardSimulator;
}

// Recorded falls of the disk, from each drop position into each slot within reach. After a change to the board, the
// gravity or the fixed step, they have to be recorded anew with `./play --bake NAME`.
class DropSet final : public DataAsset {
public:
    struct Drop {
        int32_t originId = 0;
        int32_t prizeId = 0;
        // The horizontal velocity of the disk when it is released.
        float initialXVelocity = 0;
        // From the release to the slot, in seconds.
        float duration = 0;

        bool operator<(const Drop &other) const {
            return originId != other.originId ? originId < other.originId : prizeId < other.prizeId;
        }
        std::string ToString() const;
        static void Describe(TypeDescription<Drop> type);
    };

    // Returns a fall from this position into this slot or the one at the same distance from the other end of the row:
    // both have the same prize. Nullopt if no such fall was recorded.
    std::optional<Drop> GetDrop(int32_t dropPosition, int32_t prizeSlot);
    const std::vector<Drop> &Drops() const { return drops; }
    int32_t GetDropCount(int32_t dropPosition, int32_t prizeSlot) const;
    const Vector2 &Gravity() const { return gravity; }

    // Both run the board at high speed over the next frames. Bake drops the disk until it has recorded enough falls
    // into each slot within reach; TestDrops plays all recorded falls again, and logs them.
    void Bake(Action onBaked = {});
    void TestDrops();
    // The board that Bake and TestDrops use.
    Pegfall::BoardSimulator *Simulator();

    // How far to each side the disk may be sent, in slots. MinPrizeId and MaxPrizeId are the first and the last of
    // these slots for the current drop position.
    int32_t PrizeSpan() const;
    int32_t MinPrizeId() const;
    int32_t MaxPrizeId() const;
    bool PrizeIsInRange(int32_t prizeSlot) const { return MinPrizeId() <= prizeSlot && prizeSlot <= MaxPrizeId(); }

    static void Describe(TypeDescription<DropSet> type);

private:
    void Release();
    void OnBakeGameOver(int32_t slot);
    bool LacksDrops() const;
    void PlayNextDrop();
    void OnTestGameOver(int32_t slot);

    Ref<Pegfall::BoardSimulator> simulatorTemplate;
    float timeScale = 100;
    int32_t requiredDropsPerPrize = 1;
    std::vector<Drop> drops;
    Vector2 gravity{0, -9.8f};

    Ref<Pegfall::BoardSimulator> simulator;
    int32_t currentOriginId = 0;
    size_t nextTested = 0;
    Action onBaked;
};

}
