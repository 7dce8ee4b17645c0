#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

class SequencedTweener;

// The icon of the active reward boost on the level's screen. It waits at its starting point and flies to its place at a
// BoostARewardPreGameTweenEvent. If the screen is turned before that, the icon is there at once.
class BoostARewardLevelStartTweenerUIUpdater final : public Component {
public:
    static void Describe(TypeDescription<BoostARewardLevelStartTweenerUIUpdater> type);

protected:
    void OnCreated() override;

private:
    void OnLevelLoadComplete();
    void UpdateIcon() const;
    void OnPreGameTween();
    void OnOrientationChange();
    void StopWaiting();

    Ref<Image> image;
    Ref<Sprite> coinSprite;
    Ref<Sprite> moveSprite;
    Ref<Sprite> ticketSprite;
    Ref<Transform> startingPoint;
    Ref<Transform> destination;
    // The layout that the icon belongs to.
    ScreenOrientation orientation = ScreenOrientation::Portrait;
    Ref<SequencedTweener> tweener;
    Norvex::BusHandlers handlers;
};

}
