#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace gs::popup {

// The position and size of a popup or an asset. They are stored without the scale, but returned with it, in whole
// pixels. Halves are rounded to even.
template <typename Interface>
class Placed : public Interface {
public:
    double scale() const override { return _scale; }
    void SetScale(double value) override { _scale = value; }
    int32_t x() const override { return Rounded(_x * _scale); }
    void SetX(int32_t value) override { _x = Rounded(value / _scale); }
    int32_t y() const override { return Rounded(_y * _scale); }
    void SetY(int32_t value) override { _y = Rounded(value / _scale); }
    int32_t width() const override { return Rounded(_width * _scale); }
    int32_t height() const override { return Rounded(_height * _scale); }

protected:
    double _scale = 1;
    int32_t _x = 0;
    int32_t _y = 0;
    int32_t _width = 0;
    int32_t _height = 0;

private:
    static int32_t Rounded(double value) {
        constexpr double limit = std::numeric_limits<int32_t>::max();
        return std::isnan(value) ? 0 : int32_t(std::clamp(std::nearbyint(value), -limit, limit));
    }
};

}
