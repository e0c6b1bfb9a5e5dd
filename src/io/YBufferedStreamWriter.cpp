/*
 * Sends the encoding's header straight to the stream on construction; text goes through buffer_,
 * which Close flushes.
 */
#include "io/YBufferedStreamWriter.h"

YBufferedStreamWriter::YBufferedStreamWriter(YStream& stream, std::u16string_view encoding)
    : codec_(YEncoding::FindCodec(encoding)), buffer_(stream) {
    codec_.WriteHeader(stream);
}

YBufferedStreamWriter::~YBufferedStreamWriter() {
    // An exception that leaves a destructor ends the program.
    try {
        Close();
    } catch (...) {
    }
}
