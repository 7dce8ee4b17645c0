/*
 * Brings a popup from its data to the screen in two stages, each with a scene object of its own.
 * Load has a PopupLoader fetch the assets, which are then copied here before the loader is
 * destroyed and OnReady is raised. Open creates a PopupView, gives it the data, assets and
 * attachment, and later calls such as Hide and Close are passed on to it. The assets loader spans
 * both stages and is unloaded when the view has closed, when Open fails, or when Close finds no
 * view.
 */
#include "GameServices/crm/v3/popup/DefaultCustomerRelationshipPopup.h"

#include "GameServices/crm/v3/popup/AssetLoadHandler.h"
#include "GameServices/crm/v3/popup/PopupLoader.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::crm::v3::popup {

using containers::PopupVideo;

// The orientations helper may throw, but that happens before CreateLoader, so a failed
// construction leaves no loader object in the scene.
DefaultCustomerRelationshipPopup::DefaultCustomerRelationshipPopup(
    const std::string &id, const Dictionary &data,
    std::shared_ptr<actions::DisplayableActionHelper> displayableActionHelper, const Dictionary &config)
    : id(id), popupData(data), supportedOrientationsHelper(data, id),
      displayableActionHelper(std::move(displayableActionHelper)), config(config),
      assetsLoader(std::make_shared<AssetLoadHandler>()) {
    CreateLoader();
}

DefaultCustomerRelationshipPopup::~DefaultCustomerRelationshipPopup() {
    EndLife();
    if (loader)
        Destroy(loader->Host());
    // A view that is closing is left alone. Its OnClose handler, added in ConnectView, unloads the
    // assets when it is done.
    if (view && !isClosing)
        view->Destroy();
}

// --- Loading ---

void DefaultCustomerRelationshipPopup::CreateLoader() {
    SceneObject *object = SceneObject::New("CRMPopupLoader-" + id);
    object->SurviveSceneLoads();
    loader = object->AddComponent<PopupLoader>();
    loader->SupportedOrientationsHelper.emplace(supportedOrientationsHelper);
    loader->DisplayableActionHelper = displayableActionHelper;
    loader->PopupData = popupData;
    loader->assetsLoader = assetsLoader;
}

// The loader is gone after a success or an error, so a later Load does nothing.
void DefaultCustomerRelationshipPopup::Load() {
    if (loader)
        loader->Load({this, &DefaultCustomerRelationshipPopup::OnAssetsLoaded},
                     {this, &DefaultCustomerRelationshipPopup::OnAssetLoadError});
}

void DefaultCustomerRelationshipPopup::OnAssetsLoaded() {
    // The lists must be taken before the loader's object is destroyed, as they are read from the
    // loader.
    portraitAssets = loader->PortraitAssets();
    landscapeAssets = loader->LandscapeAssets();
    const auto isVideo = [](const auto &asset) { return dynamic_cast<const PopupVideo *>(asset.get()) != nullptr; };
    hasVideo = std::ranges::any_of(portraitAssets, isVideo) || std::ranges::any_of(landscapeAssets, isVideo);
    Destroy(loader->Host());
    loader = nullptr;
    // Comes last, since a handler may open the popup or release it.
    Raise(OnReady);
}

void DefaultCustomerRelationshipPopup::OnAssetLoadError(const std::exception_ptr &error) {
    // A further error may find the loader already destroyed by the first one. It is still passed
    // on.
    if (loader)
        Destroy(loader->Host());
    loader = nullptr;
    Raise(OnLoadError, error);
}

// --- Showing and hiding ---

void DefaultCustomerRelationshipPopup::Open(bool hiddenCloseEnabled) {
    SceneObject *object = SceneObject::New<RectTransform>("CRMCanvas-" + id);
    view = object->AddComponent<PopupView>();
    // Must come before view->Open, or an OnOpen raised in there would reach nobody.
    ConnectView();
    view->PopupData = popupData;
    view->DisplayableActionHelper = displayableActionHelper;
    view->SupportedOrientationsHelper.emplace(supportedOrientationsHelper);
    view->ExternalContainer = externalContainer;
    view->AttachmentOptions = attachmentOptions;
    view->PortraitAssets = portraitAssets;
    view->LandscapeAssets = landscapeAssets;
    view->HiddenCloseBtnEnabled = hiddenCloseEnabled;
    try {
        view->SetupOptions(config);
        view->Open();
    } catch (...) {
        // Clearing the view makes later calls such as Show and Close pass it by. As opened stays
        // false, AttachTo is still accepted.
        view->Destroy();
        view = nullptr;
        assetsLoader->Unload();
        throw;
    }
    opened = true;
}

void DefaultCustomerRelationshipPopup::ConnectView() {
    // Takes the handlers that are there at this moment, which is why they have to be added before
    // Open.
    view->OnOpen.AddAllOf(OnOpen);
    view->OnButtonClicked.AddAllOf(OnButtonClicked);
    // The view can outlive the popup while its outro plays, so the handler shares the assets
    // loader and holds the popup only as a Ref. If the popup is gone, the assets are still
    // unloaded, but its OnClose isn't raised.
    view->OnClose.Add([assetsLoader = assetsLoader, popup = Ref(this)] {
        assetsLoader->Unload();
        if (popup)
            popup->Raise(popup->OnClose);
    });
}

void DefaultCustomerRelationshipPopup::Hide() {
    if (view)
        view->Hide();
}

void DefaultCustomerRelationshipPopup::Show() {
    if (view)
        view->Show();
}

// With a view, the assets are left to the OnClose handler, because the outro still shows them.
// Without one, that handler will never run, so they are unloaded here.
void DefaultCustomerRelationshipPopup::Close() {
    isClosing = true;
    if (view)
        view->Close();
    else
        assetsLoader->Unload();
}

void DefaultCustomerRelationshipPopup::ShowAsset(const OptionalText &assetId) {
    if (view && assetId)
        view->ShowAsset(*assetId);
}

void DefaultCustomerRelationshipPopup::HideAsset(const OptionalText &assetId) {
    if (view && assetId)
        view->HideAsset(*assetId);
}

void DefaultCustomerRelationshipPopup::AttachTo(Hostside::SceneObject &go, const PopupAttachmentOptions &options) {
    // The attachment is handed to the view in Open, so a change after that wouldn't reach it.
    if (opened)
        return Console::Log("The popup is already opened and cannot be attached anymore!");
    externalContainer = &go;
    attachmentOptions = options;
}

void DefaultCustomerRelationshipPopup::GoToUrl(const std::string &url) { Device::OpenAddress(url); }

void DefaultCustomerRelationshipPopup::SetVideoOptions(const VideoOptions &options) {
    // hasVideo is false until the assets are loaded, so options set before OnReady are dropped.
    if (!hasVideo)
        return;
    // This copies the lists but not the assets they point to, so the options reach the same videos
    // that the view was given.
    for (const PopupAssets &assets : {portraitAssets, landscapeAssets}) {
        for (const auto &asset : assets) {
            if (auto *video = dynamic_cast<PopupVideo *>(asset.get()))
                video->options = options;
        }
    }
    // Before Open, it is enough that the videos carry the options. A view that already exists has
    // to be told.
    if (view)
        view->UpdateVideoOptions();
}

void DefaultCustomerRelationshipPopup::ActivateCurrentOrientation() {
    if (view)
        view->ActivateCurrentOrientation();
}

}
