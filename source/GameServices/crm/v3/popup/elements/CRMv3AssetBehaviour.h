#pragma once

#include "GameServices/crm/v3/popup/containers/PopupAsset.h"
#include "Hostside/Canvas/Image.h"

namespace gs::crm::v3::popup::elements {

// An element of an open popup. The popup's view shows, hides and disposes of it.
class CRMv3AssetBehaviour : public Component {
public:
    static void Describe(TypeDescription<CRMv3AssetBehaviour> type);

    virtual void Show();
    virtual void Hide();
    virtual void Dispose() {}
    virtual void OrientationActivated() {}
    virtual void OrientationDeactivated() {}
};

// A video. The elements for both screen orientations share a VideoPlayer, which is attached to the visible element.
class CRMv3VideoBehaviour final : public CRMv3AssetBehaviour {
public:
    static void Describe(TypeDescription<CRMv3VideoBehaviour> type);

    // newAsset must outlive this component.
    void Init(containers::PopupVideo &newAsset, RawImage &container, Owned<Texture2D> texture);

    void Dispose() override;
    void OrientationActivated() override;
    void OrientationDeactivated() override;
    // Gives the video player the volume that the asset's options have now.
    void UpdateOptions() const;

protected:
    void OnEnabled() override;

private:
    bool HasPlayer() const;

    containers::PopupVideo *asset = nullptr;
    Ref<VideoPlayer> videoPlayer;
    Ref<RawImage> videoContainer;
    Owned<Texture2D> videoTexture;
};

}
