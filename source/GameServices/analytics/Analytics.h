#pragma once

namespace gs::analytics {

// Reports what players do.
class Analytics {
public:
    virtual ~Analytics() = default;
};

}
