#include "GameServices/xform/JXformText.h"

#include "Foundation/Format.h"
#include "GameServices/data/Data.h"
#include "GameServices/xform/JXformUnpacker.h"

namespace gs::xform {

namespace {

class Rendering {
public:
    Rendering(ByteView transform, bool pretty) : xform(transform), pretty(pretty) {}

    std::string render(bool withHeader) {
        header = xform.readHeader();
        text = "{" + line(1);
        if (withHeader)
            header.buildString(text, pretty, 1);
        if (header.isReplacement()) {
            text += name("rep") + value();
        } else {
            text += name("xfm");
            renderNode(2, 1);
        }
        return text + line(0) + "}";
    }

private:
    using enum JXformOpType;

    void renderNode(int level, int depth) {
        if (depth == msgpack::ContainerStack::MAX_STACK_SIZE)
            throw JXformFormatException("The nodes nest deeper than any document");
        const JXformNodeHeader node = xform.readNodeHeader();
        text += "{" + line(level) + name(node.isObject ? "obj" : "arr") + std::to_string(node.sizeAdjustment) + ",";
        text += line(level) + name("ops") + "[" + line(level + 1);
        for (bool isEnd = false; !isEnd; text += line(level + 1) + (isEnd ? "}" : "},")) {
            text += "{" + line(level + 2);
            isEnd = node.isObject ? renderField(level + 2, depth) : renderElement(level + 2, depth);
        }
        text += line(level) + "]" + line(level - 1) + "}";
    }

    // Appends the node's next operation to the text. Returns whether it was the last one.
    bool renderField(int level, int depth) {
        const auto [isEnd, type, key] = xform.readObjectOpcode();
        if (type == DELETE)
            text += name("D") + '"' + key + '"' + oldValue(level);
        else
            renderChange(type, '"' + key + '"', level, depth);
        return isEnd;
    }

    bool renderElement(int level, int depth) {
        const auto [isEnd, type, index] = xform.readArrayOpcode();
        if (type == TRUNCATE) {
            text += name("T") + std::to_string(index) + line(level) + oldValue(level);
        } else if (type == APPEND) {
            text += name("A") + "[";
            for (int32_t i = 0; i < index; ++i)
                text += (i == 0 ? "" : pretty ? ", " : ",") + value();
            text += "]" + oldValue(level);
        } else {
            renderChange(type, std::to_string(index), level, depth);
        }
        return isEnd;
    }

    void renderChange(JXformOpType type, const std::string &key, int level, int depth) {
        if (type == SET) {
            text += name("S") + key + "," + line(level) + name("val") + value();
            text += oldValue(level);
        } else if (type == RECUR) {
            text += name("R") + key + "," + line(level) + name("xfm");
            renderNode(level + 1, depth + 1);
        }
    }

    std::string oldValue(int level) {
        return header.hasOriginalValues() ? "," + line(level) + name("old") + value() : "";
    }
    std::string value() { return data::JSON::StringifyWithOrder(xform.readValue()); }
    std::string name(const char *key) const { return Format("\"{0}\":{1}", key, pretty ? " " : ""); }
    std::string line(int level) const { return pretty ? "\n" + std::string(size_t(4 * level), ' ') : ""; }

    JXformUnpacker xform;
    const bool pretty;
    JXformHeader header;
    std::string text;
};

}

std::string TransformText(ByteView transform, bool pretty, bool withHeader) {
    return Rendering(transform, pretty).render(withHeader);
}

}
