#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// Reads a node of a settings tree as a dictionary or a list. The result is the tree's own object, not a copy: don't
// change it.
struct JObjectConverter {
    static Dictionary ToUntypedDictionary(const Value &node) {
        return Holds(node, ValueKind::Dictionary).AsDictionary();
    }
    static List ToList(const Value &node) { return Holds(node, ValueKind::List).AsList(); }

private:
    static Value Holds(const Value &node, ValueKind kind) { return node.Kind() == kind ? node : Value(); }
};

}
