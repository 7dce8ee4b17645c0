/*
 * Sends bytes to a stream, either at once or collected in a block of 1024 that is drained before
 * larger writes, which keeps the order.
 */
#include "GameServices/msgpack/Output.h"

namespace gs::msgpack {

StreamOutput::StreamOutput(Stream &outs, Buffering buffering)
    : outs(outs), block(buffering == Buffering::Block ? 1024 : 0) {
    next = block.data();
    end = next + block.size();
}

void StreamOutput::drain() {
    if (next != block.data())
        outs.Write(ByteView(block.data(), std::exchange(next, block.data())));
}

void StreamOutput::flush() {
    drain();
    outs.Flush();
}

void StreamOutput::close() {
    drain();
    outs.Close();
}

void StreamOutput::overflow(ByteView bytes) {
    drain();
    // After the drain, anything shorter than the block passes the test in write(), so the two
    // functions can't call each other forever.
    if (bytes.size() < block.size())
        write(bytes);
    else if (!bytes.empty())
        outs.Write(bytes);
}

}
