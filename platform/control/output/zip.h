// Files packed into one, as office documents are. What is packed is appended to a text that may be taken away
// between the calls.
#pragma once

#include <zlib.h>

#include <cstdint>
#include <string>
#include <string_view>

namespace control {

class Zip {
  public:
    Zip() = default;
    ~Zip() { deflateEnd(&stream_); }
    Zip(const Zip&) = delete;
    Zip& operator=(const Zip&) = delete;

    void begin(std::string& out, std::string_view name);  // ends the file before
    void write(std::string& out, std::string_view content);
    void finish(std::string& out);

  private:
    void append(std::string& out, std::string_view bytes);
    void pack(std::string& out, std::string_view content, int flush);
    void end(std::string& out);

    std::string directory_;
    unsigned count_ = 0;
    std::uint32_t size_ = 0;  // of all so far
    // The file that was begun last
    std::string name_;
    std::uint32_t begin_ = 0, unpacked_ = 0, packed_ = 0, check_ = 0;
    z_stream stream_{};
};

}  // namespace control
