#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

// Asks the player to accept the terms and the privacy policy before the game starts. It lies over the loading screen.
class GDPRPrivacyTOSPopup final : public BasePopup<GDPRPopupConfig> {
public:
    static constexpr std::string_view SORTING_LAYER = "Popup_Loading";

    void Affirmative() override;
    void OnTOS() const;
    void OnPrivacy() const;

    static void Describe(TypeDescription<GDPRPrivacyTOSPopup> type);

protected:
    void OnCreated() override;

private:
    // "{server}" stands for the backend.
    std::string tosURL;
    std::string privacyURL;
};

}
