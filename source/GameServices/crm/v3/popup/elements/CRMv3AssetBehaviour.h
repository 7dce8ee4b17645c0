#pragma once

#include "GameServices/crm/v3/popup/containers/PopupAsset.h"
#include "Hostside/Canvas/Image.h"

namespace gs::crm::v3::popup::elements {

// An element of an open popup, as the view handles it.
class CRMv3AssetBehaviour : public Component {
public:
    static void Describe(TypeDescription<CRMv3AssetBehaviour> type);

    virtual void Show();
    virtual void Hide();
    virtual void Dispose() {}
    virtual void OrientationActivated() {}
    virtual void OrientationDeactivated() {}
};

// The two orientations share a player, so the one that is seen has it.
class CRMv3VideoBehaviour final : public CRMv3AssetBehaviour {
public:
    static void Describe(TypeDescription<CRMv3VideoBehaviour> type);

    // The element outlives this.
    void Init(containers::PopupVideo &newAsset, RawImage &container, Owned<Texture2D> texture);

    void Dispose() override;
    void OrientationActivated() override;
    void OrientationDeactivated() override;
    // Takes over the element's.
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
