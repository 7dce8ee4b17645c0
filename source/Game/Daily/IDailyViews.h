#pragma once

// Components that show the daily features.
namespace Tarrowby {

class IDailySpinnerWidget {
public:
    virtual ~IDailySpinnerWidget() = default;
    virtual void Begin() = 0;
    virtual void CancelSpinnerAnimation() = 0;
};

}
