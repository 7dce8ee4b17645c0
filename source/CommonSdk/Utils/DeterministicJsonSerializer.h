#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Value.h"

namespace Kelvane::CommonSdk {

// Writes a tree so that equal trees give equal texts and digests: without blanks, members sorted by name, numbers with
// a fraction as floats. The digest passes over floats and zeros.
class DeterministicJsonSerializer {
public:
    enum class ThingToDo { HashOnly, SerializeOnly, Both };

    explicit DeterministicJsonSerializer(const Value &tree, ThingToDo toDo = ThingToDo::Both);

    // The text, or the digest where only that was asked for.
    const std::string &ToString() const { return toDo == ThingToDo::HashOnly ? md5 : text; }
    // In upper-case hexadecimal digits; empty where only the text was asked for.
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
