#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

// Settings that lie within others, as plain lists and dictionaries. That is what a tree of JSON consists of already, so
// nothing is copied: don't change them.
struct JObjectConverter {
    static Dictionary ToUntypedDictionary(const Value &node) {
        return Holds(node, ValueKind::Dictionary).AsDictionary();
    }
    static List ToList(const Value &node) { return Holds(node, ValueKind::List).AsList(); }

private:
    // None for a node of another kind.
    static Value Holds(const Value &node, ValueKind kind) { return node.Kind() == kind ? node : Value(); }
};

}
