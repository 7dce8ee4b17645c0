#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// Returns settings that lie within others as lists and dictionaries. These are the tree's own objects, not copies:
// don't change them.
struct JObjectConverter {
    static Dictionary ToUntypedDictionary(const Value &node) {
        return Holds(node, ValueKind::Dictionary).AsDictionary();
    }
    static List ToList(const Value &node) { return Holds(node, ValueKind::List).AsList(); }

private:
    // Returns the node, or null if it is of another kind.
    static Value Holds(const Value &node, ValueKind kind) { return node.Kind() == kind ? node : Value(); }
};

}
