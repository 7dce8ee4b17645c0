#pragma once

#include "GameServices/popup/Placed.h"
#include "GameServices/popup/PopupFactory.h"
#include "Hostside/Canvas/Selectable.h"

// The pictures and buttons of the popups that CustomerRelationshipManagerV2 shows.
namespace gs::popup {

// A picture or button. Its size, and its position from the popup's upper left corner, are multiplied by scale().
class Asset {
public:
    virtual ~Asset() = default;

    virtual double scale() const = 0;
    virtual void SetScale(double value) = 0;
    virtual int32_t x() const = 0;
    virtual void SetX(int32_t value) = 0;
    virtual int32_t y() const = 0;
    virtual void SetY(int32_t value) = 0;
    virtual int32_t width() const = 0;
    virtual int32_t height() const = 0;
    virtual Rect getRect() const = 0;
    // Releases the asset's pictures.
    virtual void Dispose() = 0;
};

class BaseAsset : public Placed<Asset> {
public:
    // {"url": "...", "x": 0, "y": 0, "width": 200, "height": 100}; without a width or height it is as large as its
    // picture.
    BaseAsset(PopupFactory &popupFactory, const Dictionary &data, double scale);

    Rect getRect() const override { return Rect(float(x()), float(y()), float(width()), float(height())); }

    const std::string &Url() const { return url; }
    // The picture to show in this state; null until it is loaded.
    virtual Texture *Shown(SelectionState state) const { return TextureOf(url); }

protected:
    Texture *TextureOf(const std::string &address) const { return popupFactory.getLoadedFile<Texture>(address); }

    PopupFactory &popupFactory;
    const std::string url;
};

class Image final : public BaseAsset {
public:
    using BaseAsset::BaseAsset;
    void Dispose() override { popupFactory.unloadFile(url); }
};

class Button final : public BaseAsset {
public:
    // The data also has an "id", and may have other pictures while the button is pressed ("hitUrl") or pointed at
    // ("overUrl").
    Button(PopupFactory &popupFactory, const Dictionary &data, double scale);

    const std::string &id() const { return _id; }
    Texture *Shown(SelectionState state) const override;
    void Dispose() override;

private:
    const std::string _id;
    // Empty if the button has no such picture.
    const std::string hitUrl;
    const std::string overUrl;
};

}
