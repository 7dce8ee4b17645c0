#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Errors.h"

// The pieces of a transform: a binary patch that turns one MessagePack document, the base, into another.
//
// After the header stands the whole new document, or one node that changes the base's root map. A node is its header
// and one or more operations, each an opcode with its MessagePack values or a nested node. Operations on an object are
// sorted by key with CompareCulture, as the documents' keys must be; those on an array by index, with TRUNCATE first
// and APPEND last.
namespace gs::xform {

class JXformFormatException : public Error {
public:
    using Error::Error;
    JXformFormatException() : Error("") {}
};

// INSERT and MOVE are reserved; NONE stands for the end of a node and is never written.
enum class JXformOpType : uint8_t { DELETE, SET, RECUR, TRUNCATE, APPEND, INSERT, MOVE, NONE };
std::string ToText(JXformOpType type);

struct JXformNodeHeader {
    bool isObject = false;
    // How many elements the node adds to its container; negative if it removes some.
    int32_t sizeAdjustment = 0;

    bool operator==(const JXformNodeHeader &) const = default;
};

template <typename Key>
struct JXformOpcode {
    // Whether the operation is the last one of its node.
    bool isEnd = false;
    JXformOpType opType = JXformOpType::NONE;
    Key key{};

    bool operator==(const JXformOpcode &) const = default;
};
using JXformObjectOpcode = JXformOpcode<std::string>;
// The key is an index; for TRUNCATE the new length, for APPEND the number of new elements.
using JXformArrayOpcode = JXformOpcode<int32_t>;

struct JXformHeader {
    static constexpr std::string_view MAGIC = "JXFM";
    static constexpr uint8_t MAJOR = 0;
    static constexpr uint8_t MINOR = 1;
    static constexpr int64_t ABSENT = -1;

    enum Flags : uint16_t {
        XformFP = 0x01,
        BaseFP = 0x02,
        OutputFP = 0x04,
        // The body is the whole new document.
        IsReplacement = 0x08,
        // Operations also carry the values that they replace.
        HasOldValues = 0x10,
        // Every changed container is a nested node, even where writing its whole new value would be shorter.
        IsUnoptimized = 0x20,
    };

    JXformHeader() = default;
    JXformHeader(int64_t xformFP, int64_t baseFP, int64_t outputFP, bool replacement, bool oldValues, bool unoptimized)
        : JXformHeader(MAJOR, MINOR, xformFP, baseFP, outputFP, replacement, oldValues, unoptimized) {}
    JXformHeader(uint8_t major, uint8_t minor, int64_t xformFP, int64_t baseFP, int64_t outputFP, bool replacement,
                 bool oldValues, bool unoptimized);
    // Reads the header at the beginning of a transform.
    explicit JXformHeader(ByteView data);

    static int64_t getLong(ByteView data, size_t index);

    size_t getSize() const;
    bool isReplacement() const { return flags & IsReplacement; }
    bool hasOriginalValues() const { return flags & HasOldValues; }
    bool isUnoptimized() const { return flags & IsUnoptimized; }
    // Appends its members as those of a JSON object, each followed by a comma.
    void buildString(std::string &sb, bool pretty, int indentLevel) const;

    uint8_t major = MAJOR;
    uint8_t minor = MINOR;
    uint16_t flags = 0;
    // Three fingerprints: of the bytes after the header, of the base, and of the new document.
    int64_t xformFP = ABSENT;
    int64_t baseFP = ABSENT;
    int64_t outputFP = ABSENT;
};

}
