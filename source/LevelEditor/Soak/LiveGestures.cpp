/*
 * Builds the detectors for playing by hand: each function wraps one of the game's own detectors in
 * a LiveGesture and reports cells through the callback it was given.
 */
#include "LevelEditor/Soak/LiveGestures.h"

namespace LevelEditor {

using namespace MatchGame;

std::shared_ptr<IPexlarGesture> CreateLiveSwapGesture(Delegate<void(const DualVector2 &cells)> onDetected) {
    SwapBlocks::Options options;
    options.handleTapInput = true;
    // A tap with a count of 1 is dropped. From 2 on, it ends in the same callback as a drag.
    options.onTapDetected = [onDetected](const DualVector2 &cells, int32_t count) {
        if (count > 1)
            onDetected(cells);
    };
    return std::make_shared<LiveGesture<SwapBlocks>>(Camera::Main(), nullptr, onDetected, std::move(options));
}

std::shared_ptr<IPexlarGesture> CreateLiveDoubleTapGesture(Delegate<void(const Vector2Int &cell)> onDetected) {
    return std::make_shared<LiveGesture<DoubleTileTap>>(0, PexlarDoubleTapGesture::MAX_TIME_BETWEEN_TAPS,
                                                        Camera::Main(), nullptr, std::move(onDetected));
}

std::shared_ptr<IPexlarGesture> CreateLivePairGesture(Delegate<void(const DualVector2 &cells)> onDetected) {
    // The first cell lives in shared state, which every copy of the callback sees. Taps on A, B
    // and C report {A, B} and leave C waiting for a partner.
    const auto first = std::make_shared<std::optional<Vector2Int>>();
    const TileTap::Callback onTap([=](const Vector2Int &cell) {
        if (const auto begun = std::exchange(*first, std::nullopt))
            onDetected({*begun, cell});
        else
            *first = cell;
    });
    return std::make_shared<LiveGesture<TileTap>>(0, Camera::Main(), nullptr, onTap);
}

}
