#pragma once

#include "Game/UI/BasePopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Asks whether the player really wants to leave the game, and does so after a yes.
class QuitGamePopup final : public BasePopup<> {
public:
    void Affirmative() override;

    static void Describe(TypeDescription<QuitGamePopup> type);

protected:
    void OnCreated() override;

private:
    Ref<Label> titleText;
    Ref<Label> bodyTex;
    Ref<Label> quitText;
    Ref<Label> keepPlayingText;
};

}
