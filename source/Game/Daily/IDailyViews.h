#pragma once

// Components that show the daily features.
namespace Tarrowby {

// One entry of the map's daily page.
class IDailyPageBadge {
public:
    virtual ~IDailyPageBadge() = default;
    virtual bool ShouldActivate() const = 0;
    // The page comes into view, and is left.
    virtual void Setup() = 0;
    virtual void Cleanup() = 0;
};

class IDailySpinnerWidget {
public:
    virtual ~IDailySpinnerWidget() = default;
    virtual void Begin() = 0;
    virtual void CancelSpinnerAnimation() = 0;
};

}
