/*
 * Builds a popup's images and buttons from its description and keeps them on screen. buildAll
 * turns each entry of "assets" into a piece under one shared window object, which is created on
 * first use. Showing the popup fixes the window's place and size and draws the pieces; each update
 * then redraws them until the popup is hidden. Disposal releases the pieces and destroys the
 * popup's object, and a second call does nothing.
 */
#include "GameServices/popup/FileCachePopup.h"

#include "Foundation/Describe.h"
#include "GameServices/data/Data.h"
#include "GameServices/popup/PopupCanvas.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::popup {

using data::Data;

// Positions an object by its upper left corner, relative to that of its parent.
static void PlaceFromTop(RectTransform &transform, const Rect &area) {
    // Anchors and pivot are all the upper left corner, from which y counts upwards. So the
    // distance from the top is negated: an area at x 10, y 20 goes to (10, -20).
    transform.SetAnchorMin({0, 1});
    transform.SetAnchorMax({0, 1});
    transform.SetPivot({0, 1});
    transform.SetAnchoredPosition({area.x, -area.y});
    transform.SetSizeDelta(area.Size());
}

void FileCachePopup::buildAll() {
    for (const Value &description : Data::Get<List>(data(), "assets"))
        pieces.push_back(Build(Data::As(description)));
}

FileCachePopup::Piece FileCachePopup::Build(const Dictionary &description) {
    const auto type = Data::Get<std::string>(description, "type");
    // Checked before anything is created, so an unknown type leaves no stray object in the window.
    if (type != "btn" && type != "img")
        throw APIError("Invalid asset type - " + type);
    SceneObject *object = SceneObject::New<RectTransform>(type, &Window());
    Piece piece;
    piece.image = object->AddComponent<RawImage>();
    if (type == "img") {
        piece.asset = std::make_unique<Image>(*Factory(), description, scale());
        // Touches pass through a plain image, so one that covers a button doesn't block it.
        piece.image->SetRaycastTarget(false);
        return piece;
    }
    auto button = std::make_unique<Button>(*Factory(), description, scale());
    // OnUpdate finds the button for the back key by this name.
    object->SetName(button->id());
    piece.button = object->AddComponent<Hostside::Button>();
    // Draw chooses the picture for the button's state itself.
    piece.button->SetTransition(StateTransition::None);
    piece.button->Clicked.Add({this, [this, id = button->id()] { click(id); }});
    piece.asset = std::move(button);
    return piece;
}

RectTransform &FileCachePopup::Window() {
    if (!windowObject) {
        Host()->GetOrAddComponent<PopupCanvas>();
        SceneObject *object = SceneObject::New<RectTransform>("Window", GetTransform());
        windowObject = static_cast<RectTransform *>(object->GetTransform());
        // The pieces are built before the popup is shown, so the window starts out inactive unless
        // show has already run.
        object->SetActive(popupVisible);
    }
    return *windowObject;
}

void FileCachePopup::SetScale(double value) {
    for (const Piece &piece : pieces)
        piece.asset->SetScale(value);
    BasePopup::SetScale(value);
}

void FileCachePopup::show() {
    // The window's area is read only here, while Draw reads those of the assets each time. After
    // SetScale, the window therefore needs another show to match its assets.
    window = Rect(float(x()), float(y()), float(width()), float(height()));
    popupVisible = true;
    Window().Host()->SetActive(true);
    Draw();
    RaiseShown();
}

void FileCachePopup::hide() {
    popupVisible = false;
    if (windowObject)
        windowObject->Host()->SetActive(false);
}

// Also lets the back key click the button "close" or "cancel". Without such a button, the key is left to the game.
void FileCachePopup::OnUpdate() {
    Draw();
    const auto wayOut = std::ranges::find_if(pieces, [](const Piece &piece) {
        return piece.button && (piece.button->Name() == "close" || piece.button->Name() == "cancel");
    });
    // TakeBackKey must be the last condition, as it uses up the key.
    if (popupVisible && wayOut != pieces.end() && GetComponent<PopupCanvas>()->TakeBackKey())
        wayOut->button->Click();
}

void FileCachePopup::Draw() {
    if (!popupVisible || !windowObject)
        return;
    PlaceFromTop(*windowObject, window);
    for (const Piece &piece : pieces) {
        PlaceFromTop(*piece.image->GetRectTransform(), piece.asset->getRect());
        piece.image->SetTexture(piece.asset->Shown(piece.button ? piece.button->State() : SelectionState::Normal));
    }
}

void FileCachePopup::DisposeAssets() {
    if (std::exchange(disposed, true))
        return;
    // If the factory is already gone, the assets are released without being disposed of one by
    // one.
    if (PopupFactory *factory = Factory()) {
        factory->memoryReport();
        for (const Piece &piece : pieces)
            piece.asset->Dispose();
    }
    pieces.clear();
    Destroy(Host());
}

void SocialPanelPopup::DisposeAssets() {
    if (std::exchange(disposed, true))
        return;
    if (PopupFactory *factory = Factory())
        factory->memoryReport();
    // Destroys only the popup's object: the pictures stay with the factory.
    Destroy(Host());
}

void FileCachePopup::Describe(TypeDescription<FileCachePopup> type) { type.Base<BasePopup>(); }
void SocialPanelPopup::Describe(TypeDescription<SocialPanelPopup> type) { type.Base<BasePopup>(); }
DESCRIBED_TYPE(FileCachePopup, "gs.popup.FileCachePopup")
DESCRIBED_TYPE(SocialPanelPopup, "gs.popup.SocialPanelPopup")

}
