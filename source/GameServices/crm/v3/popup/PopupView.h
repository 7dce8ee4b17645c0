#pragma once

#include "GameServices/crm/v3/popup/containers/PopupSettings.h"
#include "GameServices/crm/v3/popup/elements/ElementsInstantiator.h"
#include "GameServices/crm/v3/popup/transitions/PopupTransition.h"
#include "GameServices/log/Logger.h"
#include "Hostside/Scene/SceneObject.h"

#include <map>

namespace gs::crm::v3::popup {

using PopupAssets = std::vector<std::shared_ptr<containers::PopupAsset>>;

// An open popup: a canvas of its own, or a part of something else. Below it lies what slides in and out, with a content
// area for each orientation that the popup knows; that of the screen's is shown.
//
//     CRMCanvas-…  Content  portrait   img-card, btn-close, …
//                           landscape  img-card, btn-close, …
class PopupView final : public Component {
public:
    static constexpr std::string_view CFG_ENTRY_ENABLE_AUTO_ROTATION = "ui.enableAutoRotation";
    static constexpr std::string_view ANCHOR_POINT_TOP_LEFT = "tl";
    static constexpr std::string_view ANCHOR_POINT_TOP = "t";
    static constexpr std::string_view ANCHOR_POINT_TOP_RIGHT = "tr";
    static constexpr std::string_view ANCHOR_POINT_LEFT = "l";
    static constexpr std::string_view ANCHOR_POINT_CENTER = "c";
    static constexpr std::string_view ANCHOR_POINT_RIGHT = "r";
    static constexpr std::string_view ANCHOR_POINT_BOTTOM_LEFT = "bl";
    static constexpr std::string_view ANCHOR_POINT_BOTTOM = "b";
    static constexpr std::string_view ANCHOR_POINT_BOTTOM_RIGHT = "br";

    static void Describe(TypeDescription<PopupView> type);

    Signal<PopupView, const std::string &, const std::vector<RelatedAction> &> OnButtonClicked;
    Signal<PopupView> OnOpen;
    Signal<PopupView> OnClose;

    // --- Set before Open ---

    Ref<SceneObject> ExternalContainer;
    std::optional<PopupAttachmentOptions> AttachmentOptions;
    Dictionary PopupData = nullptr;
    std::optional<crm::SupportedOrientationsHelper> SupportedOrientationsHelper;
    std::shared_ptr<actions::DisplayableActionHelper> DisplayableActionHelper;
    bool HiddenCloseBtnEnabled = false;
    PopupAssets PortraitAssets;
    PopupAssets LandscapeAssets;

    // From the campaigns' configuration: without "ui.enableAutoRotation", the game says when the screen has turned.
    void SetupOptions(const Dictionary &config);

    // What is wrong in the description comes out, and leaves a view that is to be destroyed.
    void Open();
    void Hide() const { Host()->SetActive(false); }
    void Show() const { Host()->SetActive(true); }
    // Ends with it.
    void Close();
    void Destroy();

    void ShowAsset(const std::string &assetId) const;
    void HideAsset(const std::string &assetId) const;
    void UpdateVideoOptions() const;
    void ActivateCurrentOrientation();
    void ActivateOrientation(bool isPortrait) const;
    void DeactivateOrientation(bool isPortrait) const;

    void ButtonClicked(containers::PopupButton &button);

private:
    using Behaviours = std::vector<Ref<elements::CRMv3AssetBehaviour>>;

    void OnUpdate() override;

    void AddCanvas();
    // The background comes and goes with the content, which slides.
    void FadeBackground() const;
    void AddContentArea(bool isPortrait);
    void PlaceContentArea(RectTransform &area, bool isPortrait) const;
    void BuildElements(bool isPortrait);
    void AttachHiddenCloseButton();
    void LayOut();
    // For the present orientation. Without any extent nothing could be tapped, so that is an APIError.
    Vector2 ReferenceResolution() const;
    void ApplyAttachmentOptions() const;
    static RectTransform *InstantiateElement(const std::string &objectName, SceneObject &parent);

    const Ref<SceneObject> &AreaOf(bool isPortrait) const { return isPortrait ? portraitPopup : landscapePopup; }
    const Behaviours &BehavioursOf(bool isPortrait) const {
        return isPortrait ? portraitAssetsBehaviours : landscapeAssetsBehaviours;
    }

    const log::DefaultLogger logger = LoggerFactory::GetLogger<PopupView>();
    // Also of the object that slides.
    Ref<transitions::PopupTransition> popupAnimation;
    bool inPortraitOrientation = false;
    containers::PopupBackground bg;
    Ref<Image> background;
    containers::PopupAnimation intro;
    containers::PopupAnimation outro;
    std::optional<elements::ElementsInstantiator> instantiator;
    std::map<std::string, Behaviours, std::less<>> instantiatedAssets;
    Behaviours portraitAssetsBehaviours;
    Behaviours landscapeAssetsBehaviours;
    std::optional<containers::PopupButton> hiddenCloseBtn;
    Ref<SceneObject> portraitPopup;
    Ref<SceneObject> landscapePopup;
    bool autoRotationEnabled = true;
    bool isClosing = false;
};

}
