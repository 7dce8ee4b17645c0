#pragma once

#include "Game/UI/BasePopup.h"

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// Sound, music and the legal texts. The popup always opens at the top of its list.
class GameSettingsPopup final : public BasePopup<Norvex::GenericPopupConfig> {
public:
    // Called by the links in the popup.
    void OpenPrivacyPolicy();
    void OpenTermsOfService();

    static void Describe(TypeDescription<GameSettingsPopup> type);

protected:
    bool Setup() override;

private:
    Ref<ScrollView> settingsScroller;
};

}
