#pragma once

#include "Game/Airships/AirshipVirtualCarouselItemContainer.h"
#include "Game/Map/Panel/SocialPanel.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class Carousel;

// The page of the map's panel where the player chooses his airship. The one that is for sale comes first.
class AirshipSocialPanelCanvasView final : public SocialPanelCanvasView {
public:
    using DataModel = AirshipVirtualCarouselItemContainer::DataModel;

    Tarrowby::Carousel *Carousel() const { return m_Carousel.Get(); }
    Label *NameTextObject() const { return m_NameTextObject.Get(); }
    Label *FlavorTextObject() const { return m_FlavorTextObject.Get(); }
    Label *BuyButtonText() const { return m_BuyButtonText.Get(); }
    Label *TimerText() const { return m_TimerText.Get(); }
    SceneObject *BuyButton() const { return m_BuyButton.Get(); }
    SceneObject *SelectButton() const { return m_SelectButton.Get(); }
    SceneObject *Timer() const { return m_Timer.Get(); }

    void ShowView() override;
    void HideView() override;
    // Takes over the position of the other page's carousel.
    void PassData(SocialPanelCanvasView &data) override;

    void HandleSelectClicked();
    void HandleBuyClicked();

    static void Describe(TypeDescription<AirshipSocialPanelCanvasView> type);

protected:
    void OnStart() override;

private:
    // Called at each opening, since a sale may have begun or ended.
    void ShowNotification() const;
    void CreateItems();
    void AddMissingAirships();
    const DataModel *ModelAt(int index) const;
    void HandleCarouselItemFocused(int index, SceneObject *item);
    void UpdateTimer();
    void FollowVault(bool follows);
    void OnInsufficientFunds();
    void OnAirshipVaultEnded();
    void ClosePanel() const;

    Ref<Tarrowby::Carousel> m_Carousel;
    Ref<Label> m_NameTextObject;
    Ref<Label> m_FlavorTextObject;
    Ref<Label> m_BuyButtonText;
    Ref<Label> m_TimerText;
    Ref<SceneObject> m_BuyButton;
    Ref<SceneObject> m_SelectButton;
    Ref<SceneObject> m_Timer;
    // The mark that an airship is for sale. May be null.
    Ref<SceneObject> notificationObject;

    const std::shared_ptr<AirshipVirtualCarouselItemContainer::Models> models =
        std::make_shared<AirshipVirtualCarouselItemContainer::Models>();
    std::vector<Ref<AirshipVirtualCarouselItemContainer>> itemPool;
    int32_t ItemPoolCount = 0;
    int32_t LastPreviewedItem = 0;
    Norvex::BusHandlers handlers;
};

}
