#include "platform/graphics/programs.h"

#include <GLES2/gl2.h>

#include <array>

#include "platform/base/log.h"

namespace engine {

namespace {

const char* const vertexShader = R"(
attribute vec2 position;
attribute vec2 texCoord;
attribute vec4 color;
attribute vec4 addColor;
attribute vec2 sampleMode;
uniform vec2 scale;
varying vec2 uv;
varying vec4 multiplyRgba;
varying vec3 addRgb;
varying vec2 mode;
varying vec4 fillRgba;
void main() {
    gl_Position = vec4(position * scale, 0.0, 1.0);
    uv = texCoord;
    multiplyRgba = color;
    addRgb = addColor.rgb;
    mode = vec2(sampleMode.x, sampleMode.y * 63.75);
    fillRgba = color + vec4(addColor.rgb, 0.0);
}
)";

const char* const precision = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
precision highp sampler2D;
#else
precision mediump float;
#endif
)";

// The art has twice the resolution of a small screen; a negative mipmap bias keeps it sharp there.
const char* const generalShader = R"(
varying vec2 uv;
varying vec4 multiplyRgba;
varying vec3 addRgb;
varying vec2 mode;
uniform sampler2D page;
void main() {
    vec4 texel = texture2D(page, uv, -0.5);
    if (mode.y > 0.0) texel = vec4(clamp((texel.a - mode.x) * mode.y + 0.5, 0.0, 1.0));
    gl_FragColor = texel * multiplyRgba + vec4(addRgb * texel.a, 0.0);
}
)";

// Mesa's software renderer (llvmpipe) has a fast path for upright quads. It takes only shaders as plain as the following
// ones: any other operation or a lower precision would lose it, and with a second varying Mesa 22 mixes up the colours. It
// also needs a BGRA texture that is sampled without mipmaps, and a BGRA window without a depth buffer.

const char* const fillShader = R"(
varying vec4 fillRgba;
void main() { gl_FragColor = fillRgba; }
)";

const char* const pictureShader = R"(
varying vec2 uv;
uniform sampler2D page;
void main() { gl_FragColor = texture2D(page, uv); }
)";

const char* const tintedPictureShader = R"(
varying vec2 uv;
uniform sampler2D page;
uniform vec4 tint;
void main() { gl_FragColor = texture2D(page, uv) * tint; }
)";

struct Compiled {
    const char* fragmentShader;
    GLuint handle = 0;
    GLint scaleUniform = -1, tintUniform = -1;
    // What the uniforms hold.
    Vec2 viewSize;
    uint32_t tint = 0;
};
// In the order of Program.
std::array<Compiled, 4> programs{{{generalShader}, {fillShader}, {pictureShader}, {tintedPictureShader}}};
const Compiled* current = nullptr;

GLuint CompileShader(GLenum type, std::initializer_list<const char*> source) {
    GLuint shader = glCreateShader(type);
    glShaderSource(shader, static_cast<GLsizei>(source.size()), source.begin(), nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled) {
        std::array<char, 1000> message{};
        glGetShaderInfoLog(shader, message.size(), nullptr, message.data());
        LogError(std::string("cannot compile shader: ") + message.data());
    }
    return shader;
}

void Link(Compiled& program) {
    program.handle = glCreateProgram();
    glAttachShader(program.handle, CompileShader(GL_VERTEX_SHADER, {vertexShader}));
    glAttachShader(program.handle, CompileShader(GL_FRAGMENT_SHADER, {precision, program.fragmentShader}));
    constexpr std::array attributes{"position", "texCoord", "color", "addColor", "sampleMode"};
    for (GLuint location = 0; location < attributes.size(); ++location) {
        glBindAttribLocation(program.handle, location, attributes[location]);
    }
    glLinkProgram(program.handle);
    program.scaleUniform = glGetUniformLocation(program.handle, "scale");
    program.tintUniform = glGetUniformLocation(program.handle, "tint");
}

}   // namespace

void UseProgram(Program program, Vec2 viewSize, uint32_t tint) {
    Compiled& compiled = programs[static_cast<size_t>(program)];
    if (!compiled.handle) Link(compiled);
    if (std::exchange(current, &compiled) != &compiled) glUseProgram(compiled.handle);
    if (std::exchange(compiled.viewSize, viewSize) != viewSize)
        glUniform2f(compiled.scaleUniform, 2 / viewSize.x, 2 / viewSize.y);
    if (program != Program::TintedPicture || std::exchange(compiled.tint, tint) == tint) return;
    auto channel = [&](int shift) { return static_cast<float>(tint >> shift & 255) / 255; };
    glUniform4f(compiled.tintUniform, channel(0), channel(8), channel(16), channel(24));
}

}   // namespace engine
