#pragma once

#include "Foundation/Geometry.h"

#include <optional>

namespace MatchGame {

// A component that shows a board outside a level, as the workbench does.
class IBoardPicture {
public:
    virtual ~IBoardPicture() = default;

    // The middle of the cell; nullopt while no board is shown.
    virtual std::optional<Vector2> ScreenPointOf(const Vector2Int &cell) const = 0;
};

}
