#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Value.h"

namespace Kelvane::CommonSdk {

// Writes a tree so that equal trees give equal texts and digests: without blanks, members sorted by name, numbers with
// a fraction as floats. The digest leaves out floats and zeros.
class DeterministicJsonSerializer {
public:
    enum class ThingToDo { HashOnly, SerializeOnly, Both };

    explicit DeterministicJsonSerializer(const Value &tree, ThingToDo toDo = ThingToDo::Both);

    // The text, or the digest if only that was requested.
    const std::string &ToString() const { return toDo == ThingToDo::HashOnly ? md5 : text; }
    // The digest in upper-case hexadecimal digits; empty if only the text was requested.
    const std::string &Md5() const { return md5; }

private:
    void Write(const Value &value);
    void Write(std::string_view piece, ByteView hashed);
    void WriteText(std::string_view piece) { Write(piece, piece); }

    ThingToDo toDo;
    std::string text;
    Md5Stream hash;
    std::string md5;
};

}
