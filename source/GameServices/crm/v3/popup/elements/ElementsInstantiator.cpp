/*
 * Builds the scene object for one asset of a popup. InstantiateAsset chooses a builder by the
 * asset's type. Each builder gets a placed and sized object from New and adds the components that
 * draw it, and the component returned at the end lets the popup control the element. A button is
 * built as an image first, and texts and timers share one kind of label.
 */
#include "GameServices/crm/v3/popup/elements/ElementsInstantiator.h"

#include "GameServices/crm/v3/popup/transitions/TimerModule.h"
#include "Hostside/Canvas/PriceTag.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace gs::crm::v3::popup::elements {

using namespace containers;

// The type and the class of the asset must agree, as a cast to the wrong class throws
// std::bad_cast. A type without a case throws an OutOfRangeError.
CRMv3AssetBehaviour *ElementsInstantiator::InstantiateAsset(PopupAsset &asset, const ButtonCallback &buttonCallback,
                                                            SceneObject &parent) const {
    switch (asset.assetType()) {
    case PopupAsset::AssetType::Image:
        return NewImage(dynamic_cast<PopupImage &>(asset), parent).AddComponent<CRMv3AssetBehaviour>();
    case PopupAsset::AssetType::Button:
        return NewButton(dynamic_cast<PopupButton &>(asset), buttonCallback, parent)
            .AddComponent<CRMv3AssetBehaviour>();
    case PopupAsset::AssetType::Text: {
        SceneObject &object = NewLabel(dynamic_cast<PopupText &>(asset), parent);
        // NewLabel sets only the style, so that a timer can use it too. The words are added here.
        object.GetComponent<Label>()->SetText(dynamic_cast<PopupText &>(asset).text);
        return object.AddComponent<CRMv3AssetBehaviour>();
    }
    case PopupAsset::AssetType::Timer: {
        SceneObject &object = NewLabel(dynamic_cast<PopupTimer &>(asset), parent);
        // The label must be on the object already, because SetValues writes the remaining time to
        // it at once.
        object.AddComponent<transitions::TimerModule>()->SetValues(dynamic_cast<PopupTimer &>(asset));
        return object.AddComponent<CRMv3AssetBehaviour>();
    }
    case PopupAsset::AssetType::Video:
        return NewVideo(dynamic_cast<PopupVideo &>(asset), parent);
    }
    throw OutOfRangeError("assetType");
}

SceneObject &ElementsInstantiator::New(const PopupAsset &asset, const Vector2 &position, SceneObject &parent) const {
    RectTransform *transform = _instantiator(asset.AssetName(), parent);
    // The position counts from the lower left corner of the parent, where the instantiator hangs
    // new objects.
    transform->SetAnchoredPosition(position);
    transform->SetSizeDelta(asset.Size());
    return *transform->Host();
}

SceneObject &ElementsInstantiator::NewImage(const PopupImage &image, SceneObject &parent) const {
    SceneObject &object = New(image, Vector2(float(image.x), float(image.y)), parent);
    auto *graphic = object.AddComponent<Image>();
    graphic->SetSprite(image.imageSprite.Get());
    return object;
}

SceneObject &ElementsInstantiator::NewButton(PopupButton &button, const ButtonCallback &callback,
                                             SceneObject &parent) const {
    SceneObject &object = NewImage(button, parent);
    auto *selectable = object.AddComponent<Button>();
    selectable->SetTransition(StateTransition::SpriteSwap);
    selectable->SetStateSprite(SelectionState::Highlighted, button.overSprite.Get());
    selectable->SetStateSprite(SelectionState::Pressed, button.hitSprite.Get());
    // The handler holds a reference to the button asset but its own copy of the callback. The
    // asset must therefore live as long as the button can be clicked.
    selectable->Clicked.Add([&button, callback] { callback(button); });
    // Any button of a server's popup may sell something, except for its cross.
    if (!object.Name().ends_with("close"))
        object.AddComponent<PriceTag>();
    return object;
}

SceneObject &ElementsInstantiator::NewLabel(const PopupTextAsset &text, SceneObject &parent) const {
    SceneObject &object = New(text, text.Position(), parent);
    auto *label = object.AddComponent<Label>();
    label->SetRaycastTarget(false);
    // Any text but "center" and "left", even an empty one, aligns to the right.
    label->SetAlignment(text.align == "center" ? Alignment::MiddleCenter
                        : text.align == "left" ? Alignment::MiddleLeft
                                               : Alignment::MiddleRight);
    label->SetFont(text.font.font.Get());
    label->SetFontSize(float(text.font.size));
    label->SetColor(ParseColor(text.color));
    if (const auto &outline = text.font.outline; outline && !outline->color.empty()) {
        // The label has a single outline width, so the larger distance counts, without its sign:
        // (1, -2) gives a width of 2.
        label->SetOutlineWidth(std::max(std::abs(outline->effectDistance.x), std::abs(outline->effectDistance.y)));
        label->SetOutlineColor(ParseColor(outline->color));
    }
    if (const auto &shadow = text.font.shadow; shadow && !shadow->color.empty()) {
        const Vector2 &distance = shadow->effectDistance;
        // Unlike the outline, the shadow keeps both distances and their signs: (1, -2) becomes the
        // offset (1, -2, 0, 0).
        label->Material()->SetVector("_ShadowOffset", Vector4(distance.x, distance.y, 0, 0));
        label->Material()->SetColor("_ShadowColor", ParseColor(shadow->color));
    }
    return object;
}

CRMv3AssetBehaviour *ElementsInstantiator::NewVideo(PopupVideo &video, SceneObject &parent) const {
    SceneObject &object = New(video, Vector2(float(video.x), float(video.y)), parent);
    // A width or height of zero or less becomes 1, so the texture has at least one pixel.
    auto texture = Texture2D::Create(std::max(video.width, 1), std::max(video.height, 1), video.AssetName());
    auto *container = object.AddComponent<RawImage>();
    container->SetTexture(texture.get());
    container->SetRaycastTarget(false);
    // Without a player the element is still built. With one, the video starts here, but the player
    // is pointed at the new texture only in OrientationActivated.
    if (video.player) {
        video.player->SetMuted(video.muted);
        video.player->SetLoops(video.loop);
        video.player->Play();
    }
    auto *behaviour = object.AddComponent<CRMv3VideoBehaviour>();
    // Hands the texture over to the behaviour, which keeps it until Dispose. The container only
    // refers to it.
    behaviour->Init(video, *container, std::move(texture));
    return behaviour;
}

}
