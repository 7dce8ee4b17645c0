#pragma once

#include "LevelEditor/Board/PexlarGestures.h"
#include "MatchGame/Presentation/Input/Gestures.h"

#include "Engine/Services/Updater.h"

// A person's gestures on the board that the running game shows. The game itself looks for them there.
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

// A drag onto a neighbour, or a tap on each of them.
std::shared_ptr<IPexlarGesture> CreateLiveSwapGesture(Delegate<void(const DualVector2 &cells)> onDetected);
// The cell of a tile that is tapped twice in a short time.
std::shared_ptr<IPexlarGesture> CreateLiveDoubleTapGesture(Delegate<void(const Vector2Int &cell)> onDetected);
// A tap on each of any two tiles.
std::shared_ptr<IPexlarGesture> CreateLivePairGesture(Delegate<void(const DualVector2 &cells)> onDetected);

}
