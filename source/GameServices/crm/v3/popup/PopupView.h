#pragma once

#include "GameServices/crm/v3/popup/containers/PopupSettings.h"
#include "GameServices/crm/v3/popup/elements/ElementsInstantiator.h"
#include "GameServices/crm/v3/popup/transitions/PopupTransition.h"
#include "GameServices/log/Logger.h"
#include "Hostside/Scene/SceneObject.h"

#include <map>

namespace gs::crm::v3::popup {

using PopupAssets = std::vector<std::shared_ptr<containers::PopupAsset>>;

// An open popup, with its own canvas or attached to another object. "Content" slides in and out, and has an area for
// each supported orientation; only that of the screen's orientation is shown.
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

    // Reads the campaigns' configuration. Without "ui.enableAutoRotation" there, the game must call
    // ActivateCurrentOrientation when the screen has turned.
    void SetupOptions(const Dictionary &config);

    // Throws if the description has a mistake; the view must then be destroyed.
    void Open();
    void Hide() const { Host()->SetActive(false); }
    void Show() const { Host()->SetActive(true); }
    // Plays the outro, then destroys the view.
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
    // Called in each frame. Fades the background in, or out while the popup is closing.
    void FadeBackground() const;
    void AddContentArea(bool isPortrait);
    void PlaceContentArea(RectTransform &area, bool isPortrait) const;
    void BuildElements(bool isPortrait);
    void AttachHiddenCloseButton();
    void LayOut();
    // Returns the reference resolution of the current orientation. Throws an APIError if its width or height is 0,
    // since nothing could be tapped then.
    Vector2 ReferenceResolution() const;
    void ApplyAttachmentOptions() const;
    static RectTransform *InstantiateElement(const std::string &objectName, SceneObject &parent);

    const Ref<SceneObject> &AreaOf(bool isPortrait) const { return isPortrait ? portraitPopup : landscapePopup; }
    const Behaviours &BehavioursOf(bool isPortrait) const {
        return isPortrait ? portraitAssetsBehaviours : landscapeAssetsBehaviours;
    }

    const log::DefaultLogger logger = LoggerFactory::GetLogger<PopupView>();
    // The animation of everything but the background.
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
