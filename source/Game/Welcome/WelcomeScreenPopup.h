#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/Analytics/IPopUpStoreData.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/BlockadeToken.h"

namespace Tarrowby {

class WelcomeCanvasView;

struct WelcomeScreenPopupConfig final : Norvex::PopupConfig {
    WelcomeScreenPopupConfig() { type = CanvasViewType::WELCOME_SCREEN; }
    static void Describe(TypeDescription<WelcomeScreenPopupConfig> type);
};

// The popup that holds the welcome screen. The screen itself is a WelcomeCanvasView, which is set up, shown and hidden
// together with the popup.
class WelcomeScreenPopup final : public BasePopup<WelcomeScreenPopupConfig>,
                                 public IPopUpDataSource,
                                 public IPopUpStoreData {
public:
    // BlockInput keeps the player from tapping more tiles while one opens something. FreeInput ends that, as does the
    // end of the screen. Both do nothing without the popup.
    static void BlockInput();
    static void FreeInput();

    void BindComponents() override;
    void UnbindComponents() override;
    void ShowView() override;
    void HideView() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    std::string GetPopupCd(std::string_view key) const override { return std::string(key); }
    std::string GetStoreType() const override { return "events_store"; }

    static void Describe(TypeDescription<WelcomeScreenPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;

private:
    Ref<WelcomeCanvasView> welcomeCanvasView;
    std::shared_ptr<Norvex::BlockadeToken> ownToken;
    // The token of the popup that was made last.
    static inline std::weak_ptr<Norvex::BlockadeToken> BlockadeToken;
};

}
