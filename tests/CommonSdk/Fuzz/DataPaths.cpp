#include "CommonSdk/Data/Data.h"
#include "Trees.h"

#include <cstdlib>

using namespace Kelvane::CommonSdk;

// Checks that a value stored at a path is found there, and is gone after its deletion.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    FuzzedBytes bytes(data, size);
    const Value tree = TakeTree(bytes);
    const std::string path = bytes.RestAsText();
    try {
        Data::SetPath(tree, "stored", path);
        if (Data::OptPath<std::string>(tree, "", path) != "stored")
            std::abort();
        Data::Del(tree, path);
        if (Data::Has(tree, path))
            std::abort();
    } catch (const Error &) {
    }
    return 0;
}
