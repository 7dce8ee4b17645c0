#pragma once

#include "GameServices/popup/PopupFactory.h"
#include "Hostside/Canvas/Selectable.h"

// What the popups of the older campaigns are made of.
namespace gs::popup {

// What popups and their assets measure by: whole pixels without the scale, and a scale.
struct Scaled {
    static int32_t Up(int32_t value, double scale);
    static int32_t Down(int32_t value, double scale);
};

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

class BaseAsset : public Asset {
public:
    // {"url": "...", "x": 0, "y": 0, "width": 200, "height": 100}; without a width or height it is as large as its
    // picture.
    BaseAsset(PopupFactory &popupFactory, const Dictionary &data, double scale);

    double scale() const override { return _scale; }
    void SetScale(double value) override { _scale = value; }
    int32_t x() const override { return Scaled::Up(_x, _scale); }
    void SetX(int32_t value) override { _x = Scaled::Down(value, _scale); }
    int32_t y() const override { return Scaled::Up(_y, _scale); }
    void SetY(int32_t value) override { _y = Scaled::Down(value, _scale); }
    int32_t width() const override { return Scaled::Up(_width, _scale); }
    int32_t height() const override { return Scaled::Up(_height, _scale); }
    Rect getRect() const override { return Rect(float(x()), float(y()), float(width()), float(height())); }

    const std::string &Url() const { return url; }
    // The picture for this frame; none while there is none.
    virtual Texture *Shown(SelectionState state) const { return TextureOf(url); }

protected:
    Texture *TextureOf(const std::string &address) const { return popupFactory.getLoadedFile<Texture>(address); }

    PopupFactory &popupFactory;
    const std::string url;

private:
    double _scale;
    int32_t _x;
    int32_t _y;
    int32_t _width;
    int32_t _height;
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
