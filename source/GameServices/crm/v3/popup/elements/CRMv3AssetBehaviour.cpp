/*
 * Switches the objects of popup elements on and off, and lets video elements take turns with one
 * player. OrientationActivated takes the player by making it a child of this element, and with
 * that HasPlayer turns false for the element that had it before. Init must come first, as the
 * other methods leave the video alone without a player.
 */
#include "GameServices/crm/v3/popup/elements/CRMv3AssetBehaviour.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace gs::crm::v3::popup::elements {

void CRMv3AssetBehaviour::Show() { Host()->SetActive(true); }
void CRMv3AssetBehaviour::Hide() { Host()->SetActive(false); }

void CRMv3VideoBehaviour::Init(containers::PopupVideo &newAsset, RawImage &container, Owned<Texture2D> texture) {
    asset = &newAsset;
    videoPlayer = newAsset.player;
    videoContainer = &container;
    videoTexture = std::move(texture);
    UpdateOptions();
}

// Plays the video again, since it stops whenever the element is hidden.
void CRMv3VideoBehaviour::OnEnabled() {
    UpdateOptions();
    if (HasPlayer())
        videoPlayer->Play();
}

bool CRMv3VideoBehaviour::HasPlayer() const {
    // The parent is the only record of which element has the player now.
    return videoPlayer && videoPlayer->GetTransform()->Parent() == GetTransform();
}

void CRMv3VideoBehaviour::UpdateOptions() const {
    // Init sets the asset together with the player, so the asset is not null here.
    if (videoPlayer)
        videoPlayer->SetVolume(asset->options.Volume);
}

void CRMv3VideoBehaviour::OrientationActivated() {
    if (!videoPlayer)
        return;
    videoPlayer->GetTransform()->SetParent(GetTransform(), false);
    // Each element shows a texture of its own, so the player must be redirected with every change
    // of orientation.
    videoPlayer->SetTargetTexture(videoTexture.get());
    videoPlayer->SetMuted(asset->muted);
    UpdateOptions();
    videoPlayer->Play();
}

void CRMv3VideoBehaviour::OrientationDeactivated() {
    if (videoPlayer)
        videoPlayer->Stop();
}

void CRMv3VideoBehaviour::Dispose() {
    // The video player belongs to the asset loader, and must not be destroyed with this object.
    if (HasPlayer()) {
        videoPlayer->Stop();
        // The player must let go of the texture before it is released below.
        videoPlayer->SetTargetTexture(nullptr);
        videoPlayer->GetTransform()->SetParent(nullptr);
    }
    Destroy(videoContainer);
    videoTexture = nullptr;
}

void CRMv3AssetBehaviour::Describe(TypeDescription<CRMv3AssetBehaviour> type) { type.Base<Component>(); }
void CRMv3VideoBehaviour::Describe(TypeDescription<CRMv3VideoBehaviour> type) { type.Base<CRMv3AssetBehaviour>(); }
DESCRIBED_TYPE(CRMv3AssetBehaviour, "gs.crm.v3.popup.elements.CRMv3AssetBehaviour")
DESCRIBED_TYPE(CRMv3VideoBehaviour, "gs.crm.v3.popup.elements.CRMv3VideoBehaviour")

}
