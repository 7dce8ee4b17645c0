#pragma once

#include "GameServices/crm/v3/popup/AssetLoader.h"
#include "GameServices/crm/v3/popup/PopupView.h"

namespace gs::crm::v3::popup {

class PopupLoader;

// A popup as the campaign service describes it: see containers/PopupAsset.h.
class DefaultCustomerRelationshipPopup final : public CustomerRelationshipPopup, public Target {
public:
    // The popup's scene objects are named after the id. Throws an APIError if `data` supports neither orientation.
    // `config` is the campaign manager's configuration.
    DefaultCustomerRelationshipPopup(const std::string &id, const Dictionary &data,
                                     std::shared_ptr<actions::DisplayableActionHelper> displayableActionHelper,
                                     const Dictionary &config);
    // A popup that is just closing still plays its outro to the end.
    ~DefaultCustomerRelationshipPopup() override;

    void Load() override;
    void Open(bool hiddenCloseEnabled) override;
    void Hide() override;
    void Show() override;
    void Close() override;
    void ShowAsset(const OptionalText &assetId) override;
    void HideAsset(const OptionalText &assetId) override;
    void AttachTo(Hostside::SceneObject &go, const PopupAttachmentOptions &options) override;
    void GoToUrl(const std::string &url) override;
    bool HasVideo() const override { return hasVideo; }
    void SetVideoOptions(const VideoOptions &options) override;
    void ActivateCurrentOrientation() override;

private:
    void CreateLoader();
    void OnAssetsLoaded();
    void OnAssetLoadError(const std::exception_ptr &error);
    void ConnectView();

    const std::string id;
    const Dictionary popupData;
    const crm::SupportedOrientationsHelper supportedOrientationsHelper;
    const std::shared_ptr<actions::DisplayableActionHelper> displayableActionHelper;
    const Dictionary config;
    // Shared with a view that is still closing, which may need the assets for longer than the popup exists.
    const std::shared_ptr<AssetLoader> assetsLoader;
    Ref<PopupLoader> loader;
    Ref<PopupView> view;
    Ref<Hostside::SceneObject> externalContainer;
    std::optional<PopupAttachmentOptions> attachmentOptions;
    PopupAssets portraitAssets;
    PopupAssets landscapeAssets;
    bool opened = false;
    bool isClosing = false;
    bool hasVideo = false;
};

}
