#include "GameServices/expr/pattern/RewritingParsers.h"

#include <cstdlib>

// The evaluation of a condition always ends and leaves the data as it was, even if the data holds the condition itself.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    const std::string text(reinterpret_cast<const char *>(data), size);
    const Value tree = Dictionary{{"a", 5}, {"s", text}, {"xs", List{1, text}}, {"d", Dictionary{{"b", true}}}};
    const Value before = tree.Clone();
    for (const std::string &condition : {text, "$9for each (xs, +, {" + text + "})$9"}) {
        try {
            gs::expr::pattern::ExpressionParser(condition, tree.AsDictionary()).parse();
        } catch (const Error &) {
        }
    }
    if (tree != before)
        std::abort();
    return 0;
}
