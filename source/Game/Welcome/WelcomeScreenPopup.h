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

// The frame around the welcome screen, which is a view of its own and follows the popup.
class WelcomeScreenPopup final : public BasePopup<WelcomeScreenPopupConfig>,
                                 public IPopUpDataSource,
                                 public IPopUpStoreData {
public:
    // Called when a tile opens something: taps on others are blocked until that is done, or the screen is gone. Both do
    // nothing without the popup.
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
