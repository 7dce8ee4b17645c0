#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Screens/PopupWatch.h"

namespace Norvex {
class MusicDefinition;
class SoundDefinition;
}

namespace Tarrowby {

// The first screen of the game. It loads the remaining services, asks for the player's consent where the law wants
// that, and hands over to the game's flow. It stays until RemoveTitleScreen is sent.
class TitleScreenController final : public Norvex::AbstractComponentBinder {
public:
    static void Describe(TypeDescription<TitleScreenController> type);

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    void PreloadAudio();
    void OnAppInitialized();
    void OnBackgroundShown();
    void PerformPrivacy();
    // Returns whether the popup that asks for consent opens, now or after another popup.
    bool PerformGDPR();
    void PlayGame();
    void Remove();

    std::vector<Ref<Norvex::SoundDefinition>> soundDefinitionsToPreload;
    std::vector<Ref<Norvex::MusicDefinition>> musicDefinitionsToPreload;
    // How long the complete title is seen, in seconds.
    float lingerTime = 0;

    Norvex::PopupWatch consentWatch;
};

}
