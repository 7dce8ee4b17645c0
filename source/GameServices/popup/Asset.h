#pragma once

#include "GameServices/popup/Placed.h"
#include "GameServices/popup/PopupFactory.h"
#include "Hostside/Canvas/Selectable.h"

// What the popups of the older campaigns are made of.
namespace gs::popup {

// Its place is that in the window of its popup, from the upper left corner, with the scale counted in.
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
    // Lets go of its pictures.
    virtual void Dispose() = 0;
};

class BaseAsset : public Placed<Asset> {
public:
    // {"url": "...", "x": 0, "y": 0, "width": 200, "height": 100}; without a width or height it is as large as its
    // picture.
    BaseAsset(PopupFactory &popupFactory, const Dictionary &data, double scale);

    Rect getRect() const override { return Rect(float(x()), float(y()), float(width()), float(height())); }

    const std::string &Url() const { return url; }
    // The picture for this frame; none while there is none.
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
    // It also has an "id", and may have another picture while it is pressed ("hitUrl") or pointed at ("overUrl").
    Button(PopupFactory &popupFactory, const Dictionary &data, double scale);

    const std::string &id() const { return _id; }
    Texture *Shown(SelectionState state) const override;
    void Dispose() override;

private:
    const std::string _id;
    // Empty where there is none.
    const std::string hitUrl;
    const std::string overUrl;
};

}
