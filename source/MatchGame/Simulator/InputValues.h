#pragma once

#include "Foundation/Geometry.h"

#include <string>

namespace MatchGame {

// Two cells, for example of a swap.
struct DualVector2 {
    Vector2Int vector0;
    Vector2Int vector1;
    bool operator==(const DualVector2 &) const = default;
};
struct DualVector3 {
    Vector3Int vector0;
    Vector3Int vector1;
    bool operator==(const DualVector3 &) const = default;
};

// The texts of input values in reports. For an input with another type of value, add an overload.
std::string InputText(bool value);
std::string InputText(int32_t value);
std::string InputText(const Vector2Int &value);
std::string InputText(const Vector3Int &value);
std::string InputText(const DualVector2 &value);
std::string InputText(const DualVector3 &value);

}
