#pragma once

#include "GameServices/crm/SupportedOrientationsHelper.h"
#include "GameServices/crm/v3/popup/CustomerRelationshipPopup.h"
#include "Hostside/Animation/VideoPlayer.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Text/Font.h"

namespace gs::crm::v3::actions {
class DisplayableActionHelper;
class SaleActionHelper;
}

// How the campaign service describes a popup:
//
//     {
//         "bg": { "color": "#000000", "alpha": 150 },
//         "intro": { "speed": 3, "direction": "up" }, "outro": { "speed": 4, "direction": "down" },
//         "p": { "w": 900, "h": 1200, "refRes": { "w": 1080, "h": 1920 },
//                "position": { "anchor": "t", "margins": { "x": 0, "y": 5 } } },
//         "l": { ... },
//         "assets": [
//             { "type": "img", "id": "card", "p": { "x": 0, "y": 0, "w": 900, "h": 1200, "url": ".../card.svg" },
//               "l": { ... } }
//         ]
//     }
//
// "p" holds for upright screens and "l" for wide ones. A popup needs at least one of them, and every element needs the
// same ones as its popup. Lengths are units of the reference resolution, from the lower left corner of the content
// area. Only for labels y points downwards, so a label within the area has a negative y.
namespace gs::crm::v3::popup::containers {

// Reads "#RRGGBB", "0xRRGGBB" or only the digits. Two more digits are the alpha, which otherwise is the given one.
// Throws a FormatError for any other text.
Color ParseColor(std::string_view text, int32_t alpha = 255);

// An element, as it is in one orientation.
class PopupAsset {
public:
    enum class AssetType : int32_t { Image, Button, Text, Timer, Video };

    // Throws a DataError if the description lacks a value.
    PopupAsset(const Dictionary &data, bool isPortrait);
    virtual ~PopupAsset() = default;

    virtual AssetType assetType() const = 0;
    int32_t GetX() const { return x; }
    int32_t GetY() const { return y; }
    int32_t GetWidth() const { return width; }
    int32_t GetHeight() const { return height; }
    // The name of the element's scene object: "img-card".
    std::string AssetName() const { return type + "-" + id; }
    Vector2 Position() const { return Vector2(float(x), float(-y)); }
    Vector2 Size() const { return Vector2(float(width), float(height)); }

    const SupportedOrientationsHelper helper;
    const std::string id;
    const std::string type;
    const int32_t x;
    const int32_t y;
    const int32_t height;
    const int32_t width;
    const bool visible;
    const bool isPortrait;
};

// --- Pictures ---

class PopupRemoteAsset : public PopupAsset {
public:
    PopupRemoteAsset(const Dictionary &data, bool isPortrait);
    const std::string &GetURL() const { return url; }

    const std::string url;
};

class PopupImage : public PopupRemoteAsset {
public:
    using PopupRemoteAsset::PopupRemoteAsset;
    AssetType assetType() const override { return AssetType::Image; }

    Ref<Sprite> imageSprite;
};

class PopupButton final : public PopupImage {
public:
    // Throws an APIError if the type isn't "btn".
    PopupButton(const Dictionary &data, bool isPortrait);
    AssetType assetType() const override { return AssetType::Button; }

    // The pictures while the button is pressed, and while the pointer is over it. May be empty.
    const std::string hitUrl;
    const std::string overUrl;
    Ref<Sprite> hitSprite;
    Ref<Sprite> overSprite;
    std::vector<RelatedAction> relatedActions;
};

class PopupVideo final : public PopupRemoteAsset {
public:
    PopupVideo(const Dictionary &data, bool isPortrait);
    AssetType assetType() const override { return AssetType::Video; }

    // Shared by all elements with the same URL.
    Ref<VideoPlayer> player;
    const bool loop;
    const bool muted;
    VideoOptions options;
};

// --- Labels ---

// An outline or a shadow.
struct PopupFontDetail {
    explicit PopupFontDetail(const Dictionary &data);

    std::string color;
    Vector2 effectDistance;
};

struct PopupFont {
    explicit PopupFont(const Dictionary &data);

    Ref<Font> font;
    // The font's path in the content.
    std::string url;
    int32_t size;
    std::optional<PopupFontDetail> outline;
    std::optional<PopupFontDetail> shadow;
};

class PopupTextAsset : public PopupAsset {
public:
    PopupTextAsset(const Dictionary &data, bool isPortrait);

    // "center" or "left"; any other text aligns to the right.
    const std::string align;
    const std::string color;
    PopupFont font;
};

class PopupText : public PopupTextAsset {
public:
    PopupText(const Dictionary &data, bool isPortrait);
    AssetType assetType() const override { return AssetType::Text; }

    std::string text;

protected:
    // Selects the constructor for subclasses that get their text in another way.
    struct WithoutText {};
    PopupText(const Dictionary &data, bool isPortrait, WithoutText) : PopupTextAsset(data, isPortrait) {}

    virtual void ProcessText(const Dictionary &data);
};

// Shows what a product costs. Needs a SaleActionHelper; any other helper throws a CastError.
class PopupPrice final : public PopupText {
public:
    PopupPrice(const Dictionary &data, bool isPortrait, const actions::DisplayableActionHelper &actionHelper);

protected:
    void ProcessText(const Dictionary &data) override;

private:
    const actions::SaleActionHelper &saleActionHelper;
};

// A label that counts down.
class PopupTimer final : public PopupTextAsset {
public:
    PopupTimer(const Dictionary &data, bool isPortrait);
    AssetType assetType() const override { return AssetType::Timer; }

    // A format for dates and times, such as "HH:mm:ss".
    const std::string format;
    // The end of the countdown, in seconds since 1970.
    const double timestamp;
};

}
