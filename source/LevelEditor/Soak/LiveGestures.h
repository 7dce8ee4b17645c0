#pragma once

#include "LevelEditor/Board/PexlarGestures.h"
#include "MatchGame/Presentation/Input/Gestures.h"

#include "Engine/Services/Updater.h"

// Detectors of swaps and taps on the board of the running game. They use the game's own gesture code.
namespace LevelEditor {

template <typename Detector>
class LiveGesture final : public IPexlarGesture {
public:
    template <typename... Arguments>
    explicit LiveGesture(Arguments &&...arguments) : detector(std::forward<Arguments>(arguments)...) {
        detector.SetUpdater(&frames);
    }

    void SetEnabled(bool enabled) override { detector.SetEnabled(enabled); }
    void Dispose() override { detector.SetEnabled(false); }

private:
    Norvex::Updater frames;
    Detector detector;
};

// A drag of a tile onto its neighbour, or a tap on each of the two.
std::shared_ptr<IPexlarGesture> CreateLiveSwapGesture(Delegate<void(const DualVector2 &cells)> onDetected);
// Two quick taps on a tile. The callback gets its cell.
std::shared_ptr<IPexlarGesture> CreateLiveDoubleTapGesture(Delegate<void(const Vector2Int &cell)> onDetected);
// A tap on one tile, and then on any other.
std::shared_ptr<IPexlarGesture> CreateLivePairGesture(Delegate<void(const DualVector2 &cells)> onDetected);

}
