#pragma once

#include <utility>

namespace Kelvane::ClubsSdk {

// The base of a builder whose calls fill one record, and can be chained.
template <typename Builder, typename Record>
class RecordBuilder {
public:
    // Builders that need arguments have a Create() of their own, which hides this one.
    static Builder Create() { return {}; }
    Record Build() const { return record; }

protected:
    Builder &Self() { return static_cast<Builder &>(*this); }
    Builder &With(auto &member, auto &&value) {
        member = std::forward<decltype(value)>(value);
        return Self();
    }

    Record record;
};

}
