#include "Foundation/Json.h"
#include "GameServices/expr/EngineParser.h"
#include "GameServices/system/TimeService.h"

#include <cstdlib>

// Checks that the engine can load every expression that the parser accepts, and that no evaluation changes the data,
// whether it fails or not.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    static const Value untouched = Json::Parse(R"({"a": 5, "s": "2", "xs": [1, 2.5, "3", null], "d": {"b": [true]}})");
    const gs::system::DefaultTimeService time;
    gs::expr::Engine engine(time);
    Bytes program;
    try {
        program = gs::expr::EngineParser().parse(ByteView(data, size).Text());
    } catch (const Error &) {
        return 0;
    }
    engine.load(program);
    const Value tree = untouched.Clone();
    for (const bool strict : {false, true}) {
        try {
            engine.evaluate(tree.AsDictionary(), tree.AsDictionary()["d"].AsDictionary(), strict);
        } catch (const Error &) {
        }
        if (tree != untouched)
            std::abort();
    }
    return 0;
}
