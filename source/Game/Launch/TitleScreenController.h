#pragma once

#include "Engine/UI/CoreBehaviour.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

// The first screen of the game. It has the late installers loaded, and offers to play as soon as the app is
// initialised.
class TitleScreenController final : public Norvex::CoreBehaviour {
public:
    static void Describe(TypeDescription<TitleScreenController> type);

protected:
    void OnStart() override;

private:
    void OfferToPlay();
    void PlayGame();
    // A level is on the screen.
    void Leave();

    Ref<Button> playButton;
};

}
