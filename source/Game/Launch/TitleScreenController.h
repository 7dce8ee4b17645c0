#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

struct EnterGameControllerState;

// The first screen of the game, and the one to come back to from a level. It has the late installers loaded, and offers
// to play as soon as the app is initialised and its background is there. It is bound whenever it comes.
class TitleScreenController final : public Norvex::AbstractComponentBinder {
public:
    static void Describe(TypeDescription<TitleScreenController> type);

protected:
    void OnStart() override;

private:
    void OnAppInitialized();
    void OfferToPlay();
    void ShowPlayButton();
    // It would only be in the way of what the flow asks the player.
    void OnFlowState(EnterGameControllerState &event);
    void PlayGame();
    // For the key for going back.
    void AskToQuit();
    // A level is on the screen, or has left it.
    void Leave();
    void Return();

    Ref<Button> playButton;
};

}
