/*
 * Draws a sorted DrawList with OpenGL ES 3. Draw uploads the vertices and indices once, then walks
 * the segments, which switch cameras, open and close layers or capture a blurred copy of the
 * screen, and issues the calls of each. Shaders, textures and masks are made on demand while the
 * calls are drawn. The methods share the OpenGL state and _target, the area being drawn to, so a
 * method that draws elsewhere has to set the old target again. Colors are blended with alpha
 * already multiplied in.
 */
#include "engine/draw/Device.h"

#include <GLES3/gl3.h>

#include <cstring>

#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Look.h"
#include "engine/draw/Mipmaps.h"
#include "engine/draw/Screen.h"
#include "engine/frame/FrameMeter.h"
#include "engine/frame/Time.h"
#include "engine/objects/Object.h"

namespace Engine {

namespace {

// The device constructed last, or null once that one is destroyed.
Device* current = nullptr;

constexpr int MaxBlurWidth = 160;  // width of the blur texture, in pixels

// View holds two rows of a 2D transform, so two dot products place a vertex. tint has its alpha
// multiplied in, as the blend function in Draw expects.
constexpr const char* VertexProgram = R"(#version 300 es
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uvAt;
layout(location = 2) in vec4 colorAt;
layout(location = 3) in vec2 uv0At;
layout(location = 4) in vec4 uv1At;
layout(location = 5) in vec4 uv2At;
layout(location = 6) in vec4 uv3At;
uniform vec4 View[2];
uniform vec4 P[8];
out vec4 uv0, uv1, uv2, uv3, color, tint;
void main() {
  gl_Position = vec4(dot(View[0].xyz, vec3(position, 1.0)), dot(View[1].xyz, vec3(position, 1.0)), 0.0, 1.0);
  color = colorAt * P[0];
  tint = vec4(color.rgb * color.a, color.a);
  uv0 = vec4(uvAt, uv0At);
  uv1 = uv1At;
  uv2 = uv2At;
  uv3 = uv3At;
})";

// Ends inside main on purpose: ProgramFor appends the look's Paint, which has to set result, and
// the closing brace.
constexpr const char* FragmentHead = R"(#version 300 es
precision highp float;
uniform sampler2D Picture;
uniform sampler2D Blurred;
uniform vec4 P[8];
uniform int Keywords;
uniform float Time;
uniform vec4 Area;
in vec4 uv0, uv1, uv2, uv3, color, tint;
out vec4 result;
#define uv uv0.xy
#define place uv1.xy
#define Keyword(i) ((Keywords & (1 << i)) != 0)
vec4 Painted() { return texture(Picture, uv) * tint; }
vec2 Seen() { return (gl_FragCoord.xy - Area.xy) / Area.zw; }
vec3 Behind() { return texture(Blurred, Seen()).rgb; }
// A diagonal highlight: x = its position from 0 to 1 across the screen, y = its width, z = its strength.
vec4 Lit(vec4 what, vec4 light) {
  if (light.z <= 0.0) return what;
  float away = abs(Seen().x + 0.25 * Seen().y - light.x);
  return vec4(mix(what.rgb, vec3(what.a), light.z * (1.0 - smoothstep(0.0, light.y, away))), what.a);
}
void main() {
)";

// A full-screen triangle that needs no vertex buffer.
constexpr const char* FullScreenProgram = R"(#version 300 es
out vec2 uv;
void main() {
  uv = vec2(float((gl_VertexID << 1) & 2), float(gl_VertexID & 2));
  gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
})";
// Also left open; the constructor appends one of the programs below and the closing brace.
constexpr const char* FullScreenHead = R"(#version 300 es
precision highp float;
uniform sampler2D Picture;
uniform vec4 Step;
in vec2 uv;
out vec4 result;
void main() {
)";
// Scaling all four channels fades a picture whose alpha is multiplied in.
constexpr const char* CopyProgram = "result = texture(Picture, uv) * Step.x;";
// One direction of a Gaussian blur. The offsets lie between pixels, so linear filtering reads two
// pixels per sample and five samples do the work of nine. The weights add up to 1, which keeps the
// brightness.
constexpr const char* BlurProgram = R"(
  result = texture(Picture, uv) * 0.2270270;
  for (float side = -1.0; side < 2.0; side += 2.0) {
    result += texture(Picture, uv + Step.xy * side * 1.3846154) * 0.3162162;
    result += texture(Picture, uv + Step.xy * side * 3.2307692) * 0.0702703;
  })";

// The bars beside the game continue its edges like a mirror, darker the farther away. Step: the part of the game that
// they show, and 1 for the right bar.
constexpr const char* SideBarProgram = R"(
  float away = mix(1.0 - uv.x, uv.x, Step.y);
  float at = away * Step.x;
  vec3 seen = texture(Picture, vec2(mix(at, 1.0 - at, Step.y), uv.y)).rgb;
  result = vec4(seen * mix(0.5, 0.28, away), 1.0);)";

// A failure is logged and the shader is returned all the same, so the caller needs no separate
// path.
unsigned Compile(GLenum kind, const char* source) {
  const unsigned shader = glCreateShader(kind);
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  int isDone = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &isDone);
  if (!isDone) {
    char text[1024] = {};
    glGetShaderInfoLog(shader, sizeof text, nullptr, text);
    Log::Error("A shader failed to compile: {}", text);
  }
  return shader;
}

// Replaces the whole content of the buffer. Binding an index buffer also changes the bound vertex
// array, so callers bind array 0 first.
void Send(GLenum kind, unsigned buffer, const auto& data) {
  glBindBuffer(kind, buffer);
  glBufferData(kind, static_cast<GLsizeiptr>(data.size() * sizeof(data[0])), data.data(), GL_STREAM_DRAW);
}

// The blurred screen stays bound to unit 1 for all shaders.
void BindBehind(unsigned texture) {
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, texture);
  glActiveTexture(GL_TEXTURE0);
}

// The vertex array remembers the GL_ARRAY_BUFFER bound at this moment, so that must be the right
// one before the call.
void Attribute(unsigned index, int count, GLenum type, bool isNormalized, std::size_t stride, std::size_t offset) {
  glEnableVertexAttribArray(index);
  glVertexAttribPointer(index, count, type, isNormalized, static_cast<int>(stride), reinterpret_cast<void*>(offset));
}

}  // namespace

Device* Device::Get() { return current; }

// Uniforms that a program lacks get location -1, which OpenGL ignores when they are set, so one
// Program type serves all shaders. A deleted shader lives on until its program is gone. The
// program must be in use before its sampler is set; Picture stays at unit 0 by default.
Device::Program Device::Link(const char* vertex, const std::string& fragment) {
  Program program;
  const unsigned parts[] = {Compile(GL_VERTEX_SHADER, vertex), Compile(GL_FRAGMENT_SHADER, fragment.c_str())};
  program.Name = glCreateProgram();
  for (const unsigned part : parts) {
    glAttachShader(program.Name, part);
    glDeleteShader(part);
  }
  glLinkProgram(program.Name);
  glUseProgram(program.Name);
  glUniform1i(glGetUniformLocation(program.Name, "Blurred"), 1);
  program.View = glGetUniformLocation(program.Name, "View");
  program.Values = glGetUniformLocation(program.Name, "P");
  program.Keywords = glGetUniformLocation(program.Name, "Keywords");
  program.Time = glGetUniformLocation(program.Name, "Time");
  program.Area = glGetUniformLocation(program.Name, "Area");
  program.Step = glGetUniformLocation(program.Name, "Step");
  return program;
}

// Each device gets a new id, starting at 1. Textures remember the id of the device that holds
// them, with 0 for none, so that handles of an earlier device are not mistaken for this one's.
Device::Device(bool isVisible) : _isVisible(isVisible) {
  static std::uint32_t last = 0;
  _id = ++last;
  current = this;
  const auto linkFullScreen = [](const char* paint) {
    return Link(FullScreenProgram, FullScreenHead + std::string(paint) + "\n}");
  };
  _copy = linkFullScreen(CopyProgram);
  _blurProgram = linkFullScreen(BlurProgram);
  _sideBar = linkFullScreen(SideBarProgram);

  glGenBuffers(3, _buffers);
  glGenVertexArrays(1, &_empty);
  for (const bool isWide : {false, true}) {
    unsigned& array = isWide ? _wide : _narrow;
    const std::size_t size = isWide ? sizeof(DrawList::WideVertex) : sizeof(Vertex);
    glGenVertexArrays(1, &array);
    glBindVertexArray(array);
    // Buffer 0 holds narrow vertices, buffer 1 wide ones, and both arrays share the indices in
    // buffer 2.
    glBindBuffer(GL_ARRAY_BUFFER, _buffers[isWide]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _buffers[2]);
    Attribute(0, 2, GL_FLOAT, false, size, offsetof(Vertex, position));
    Attribute(1, 2, GL_FLOAT, false, size, offsetof(Vertex, uv));
    // Sixteen bits per channel, normalized: 65535 arrives in the shader as 1.
    Attribute(2, 4, GL_UNSIGNED_SHORT, true, size, offsetof(Vertex, color));
    if (!isWide) continue;
    // A wide vertex starts like a narrow one and has its further coordinates right after it.
    Attribute(3, 2, GL_FLOAT, false, size, sizeof(Vertex) + offsetof(MoreUv, uv0zw));
    Attribute(4, 4, GL_FLOAT, false, size, sizeof(Vertex) + offsetof(MoreUv, uv1));
    Attribute(5, 4, GL_FLOAT, false, size, sizeof(Vertex) + offsetof(MoreUv, uv2));
    Attribute(6, 4, GL_FLOAT, false, size, sizeof(Vertex) + offsetof(MoreUv, uv3));
  }
  // Rows are packed without padding. At the default of 4, a one-channel row of 5 pixels would be
  // read as 8 bytes.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glDisable(GL_DITHER);
}

// The device's own textures go first, while current still points here, because Forget deletes
// OpenGL objects only for the current device.
Device::~Device() {
  _screen.reset();
  _behind = _beside = {};
  _layers.clear();
  for (const auto& [look, program] : _programs) glDeleteProgram(program.Name);
  for (const Program& program : {_copy, _blurProgram, _sideBar}) glDeleteProgram(program.Name);
  glDeleteBuffers(3, _buffers);
  for (const unsigned* array : {&_narrow, &_wide, &_empty}) glDeleteVertexArrays(1, array);
  if (current == this) current = nullptr;
}

// If the texture belongs to another device, its numbers may now name other objects, so they are
// only set to zero. A later Bind then creates the texture anew.
void Device::Forget(Texture& texture) {
  if (current && texture._device == current->_id) {
    if (texture._handle) glDeleteTextures(1, &texture._handle);
    if (texture._frame) glDeleteFramebuffers(1, &texture._frame);
    if (texture._stencil) glDeleteRenderbuffers(1, &texture._stencil);
  }
  texture._handle = texture._frame = texture._stencil = texture._device = 0;
}

const Device::Program& Device::ProgramFor(const Look& look) {
  // The key is the address of the look, so a look must not move while the device lives. The
  // program is linked at first use.
  Program& program = _programs[&look];
  if (program.Name) return program;
  const FrameMeter::Part part(FrameMeter::Work::Uploads, "shader");
  program = Link(VertexProgram, FragmentHead + look.Paint + "\n}");
  return program;
}

// Without a visible window this blocks until OpenGL has finished all its work.
void Device::WaitForFrame() const {
  if (!_isVisible) glFinish();
}

// Makes one kind of shader ready per call by drawing with it, since drivers may put off part of
// the work until the first draw. It overwrites the target and the vertex buffers, so it belongs
// between frames; Draw sets both again.
void Device::PrepareNextShader() {
  using Masking = DrawList::Masking;
  struct Kind {
    const Look* What;
    std::shared_ptr<Texture> Picture;
    Masking Mask = Masking::None;
  };
  static const std::vector<Kind> kinds = [] {
    std::vector<Kind> all{{Look::Find("Sprite"), Texture::White()}, {Look::Find("Translucent"), Texture::White()}};
    const auto picture = std::make_shared<Texture>(6, 6);  // has mipmaps, like a page of the atlas
    for (const Look& look : Look::All())
      if (look.Name != "Translucent" && look.Name != "Font")
        all.push_back({&look, picture});  // texts are there already
    // The masked kind also leads through DrawMasks.
    all.push_back({Look::Find("Sprite"), picture, Masking::Inside});
    return all;
  }();
  if (_target.Width == 0 || _preparedShaders == kinds.size()) return;  // nothing has been drawn yet, or all is ready
  const FrameMeter::Part part(FrameMeter::Work::Uploads, "shader");
  // A small part of the screen is enough, and blurring all of it would need much memory.
  SetTarget({_screenFrame, 0, 0, 12, 12});
  // The first call only creates the blurred picture, so that unit 1 has a texture for the shaders.
  // It does not advance the counter.
  if (!_behind.Picture) return CaptureBlur(0);
  const Kind& kind = kinds[_preparedShaders++];
  const Material material(*kind.What, ""), mask(*Look::Find("Mask"), "");
  DrawList list;  // a triangle without an area, and one that masks it
  list._vertices.resize(1);
  list._wide.resize(1);
  // The new indices are all 0 and name the same single vertex.
  list._sorted.resize(3);
  list._calls = {{{kind.Picture.get(), &material, kind.Mask, 0, kind.What->KnowsPlace}, {}, -1, -1, 0, 0, 3},
                 {{Texture::White().get(), &mask, Masking::Draws}, {}, -1, -1, 0, 0, 3}};
  const DrawList::Segment camera{DrawList::Segment::Camera, nullptr, 1, 0, 2, 2};
  _camera = &camera;
  // No block matches -1, so a masked call is sure to draw its masks.
  _maskBlock = -1;
  glBindVertexArray(0);
  Send(GL_ARRAY_BUFFER, _buffers[0], list._vertices);
  Send(GL_ARRAY_BUFFER, _buffers[1], list._wide);
  Send(GL_ELEMENT_ARRAY_BUFFER, _buffers[2], list._sorted);
  DrawCall(list, list._calls[0]);
  glDisable(GL_STENCIL_TEST);
  // The segment is a local variable, so the pointer must not outlive this call.
  _camera = nullptr;
}

// Creates the texture on its first use, or else sends only the rows from _changedFrom up to
// _changedTo. In _bytes the full image comes first, followed by the mipmaps from large to small.
// Mipmaps are sent whole even if few rows changed.
void Device::Upload(Texture& texture) {
  const std::string_view path = texture._path.empty() ? std::string_view("pixels") : texture._path;
  const FrameMeter::Part part(FrameMeter::Work::Uploads, path.substr(path.rfind('/') + 1));
  const bool isColor = texture._kind == PixelKind::Color;
  const GLenum form = isColor ? GL_RGBA : GL_RED;
  const Vec2Int size = texture.StoredSize();
  if (texture._filter == Filter::Point) texture.shrinks = false;  // its mipmaps would never be seen
  const int mipmaps = texture.shrinks ? CountMipmaps(size, texture._isHalfSize) : 0;
  if (!texture._handle) {
    texture.Load();
    texture._device = _id;
    texture._changedFrom = 0;
    // A new texture counts as changed from the first row to the last.
    texture._changedTo = size.y;
    glGenTextures(1, &texture._handle);
    glBindTexture(GL_TEXTURE_2D, texture._handle);
    // This storage has a fixed size and number of levels, so pixels are filled in with
    // glTexSubImage2D below.
    glTexStorage2D(GL_TEXTURE_2D, mipmaps + 1, isColor ? GL_RGBA8 : GL_R8, size.x, size.y);
    const bool isPoint = texture._filter == Filter::Point;
    const int wrap = texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, isPoint ? GL_NEAREST : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    isPoint ? GL_NEAREST : (texture.shrinks ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
  }
  if (!texture._bytes.empty()) {
    // The number behind _kind is also the bytes per pixel. Rows 10 to 14 of an image are sent from
    // byte 10 * row on.
    const std::size_t row = static_cast<std::size_t>(size.x) * static_cast<int>(texture._kind);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture._changedFrom, size.x, texture._changedTo - texture._changedFrom, form,
                    GL_UNSIGNED_BYTE, texture._bytes.data() + row * static_cast<std::size_t>(texture._changedFrom));
    const std::size_t whole = row * static_cast<std::size_t>(size.y);
    // The pixels of a file came with its mipmaps.
    if (mipmaps > 0 && texture._bytes.size() == whole)
      AppendMipmaps(texture._bytes, size, mipmaps, static_cast<int>(texture._kind));
    const std::uint8_t* bytes = texture._bytes.data() + whole;
    for (int level = 1; level <= mipmaps; ++level) {
      const Vec2Int part = SizeOfMipmap(size, level);
      glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, part.x, part.y, form, GL_UNSIGNED_BYTE, bytes);
      bytes += std::size_t(part.x) * part.y * static_cast<int>(texture._kind);
    }
    // Cuts the mipmaps off again. The size then equals `whole`, which makes the next upload
    // compute them from the changed pixels.
    texture._bytes.resize(whole);
  }
  texture._changedFrom = texture._changedTo = 0;
  // Swapping with an empty vector frees the memory, which clear would keep. Textures without a
  // path keep their pixels, as there is no other copy to reload.
  if (!texture._path.empty()) std::vector<std::uint8_t>().swap(texture._bytes);  // they can be read from the file again
}

// Makes the texture ready and binds it to the active unit. It creates render targets and uploads
// new or changed pixels on the way, so a caller needs no separate preparation.
unsigned Device::Bind(Texture& texture) {
  texture._lastDrawn = Time::Real();
  texture._isPutAway = false;
  // Handles of another device mean nothing here; zero makes the steps below create new ones.
  if (texture._device != _id) texture._handle = texture._frame = texture._stencil = 0;
  if (texture._isTarget && !texture._handle) MakeTarget(texture);
  glBindTexture(GL_TEXTURE_2D, texture._handle);
  if (!texture._isTarget && (!texture._handle || texture._changedTo > texture._changedFrom)) Upload(texture);
  return texture._handle;
}

// Leaves the new framebuffer bound, which is why BeginCamera and BeginLayer set their target after
// binding the texture.
void Device::MakeTarget(Texture& texture) {
  texture._device = _id;
  glGenTextures(1, &texture._handle);
  glBindTexture(GL_TEXTURE_2D, texture._handle);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, texture._width, texture._height);
  for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
  for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
  // Masks need a stencil buffer in every target they are drawn to.
  glGenRenderbuffers(1, &texture._stencil);
  glBindRenderbuffer(GL_RENDERBUFFER, texture._stencil);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, texture._width, texture._height);
  glGenFramebuffers(1, &texture._frame);
  glBindFramebuffer(GL_FRAMEBUFFER, texture._frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture._handle, 0);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, texture._stencil);
}

// Returns a reusable render target of exactly this size, and replaces it when the size differs.
// The minimum of 1 matters when a small picture is halved. It also binds the texture.
Texture& Device::Scratch(std::shared_ptr<Texture>& texture, int width, int height) {
  width = std::max(1, width), height = std::max(1, height);
  if (!texture || texture->Width() != width || texture->Height() != height) texture = Texture::ForCamera(width, height);
  Bind(*texture);
  return *texture;
}

// The scissor box is set along with the viewport because glClear obeys only the former. Otherwise
// clearing the game's column would clear the bars too.
void Device::SetTarget(const Target& target) {
  _target = target;
  glBindFramebuffer(GL_FRAMEBUFFER, target.Frame);
  glViewport(target.X, target.Y, target.Width, target.Height);
  glScissor(target.X, target.Y, target.Width, target.Height);
}

void Device::BeginCamera(const DrawList::Segment& segment) {
  const Camera& camera = *segment.View;
  _camera = &segment;
  // Masks belong to the calls of one camera, so the stencil content of the previous one is no
  // longer valid.
  _maskBlock = -1;
  _outer.clear();
  if (camera.target) {
    Bind(*camera.target);
    SetTarget({camera.target->_frame, 0, 0, camera.target->Width(), camera.target->Height()});
  } else {
    const Rect column = Screen::Current().Column();
    SetTarget({_screenFrame, static_cast<int>(column.x), static_cast<int>(column.y), static_cast<int>(column.width),
               static_cast<int>(column.height)});
  }
  if (camera.clears) {
    const Color c = camera.background;
    // The background also needs its alpha multiplied in.
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  // Textures store the top row first but OpenGL draws the bottom row first, so a render target is drawn flipped.
  const Vec2 half = camera.HalfSize();
  const float up = camera.target ? -1 : 1;
  const Vec3 at = camera.GetTransform().Position();
  const Vec3 x = camera.GetTransform().Right() / half.x, y = camera.GetTransform().Up() * (up / half.y);
  // Two rows that map the visible area to -1 to 1. For an unrotated camera at x = 3 with half
  // width 5, the world's x = 8 becomes 8 / 5 - 3 / 5 = 1, the right edge.
  const float view[] = {x.x, x.y, -(x.x * at.x + x.y * at.y), 0, y.x, y.y, -(y.x * at.x + y.y * at.y), 0};
  std::memcpy(_view, view, sizeof view);
}

// Redirects drawing to a transparent texture as large as the current target. Layers can be nested:
// each depth has its own texture, which is kept for later frames.
void Device::BeginLayer() {
  const std::size_t depth = _outer.size();
  if (_layers.size() <= depth) _layers.emplace_back();
  Texture& layer = Scratch(_layers[depth], _target.Width, _target.Height);
  // Has to come before SetTarget, which overwrites _target.
  _outer.push_back(_target);
  SetTarget({layer._frame, 0, 0, layer.Width(), layer.Height()});
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

// Returns to the target from before BeginLayer and paints the layer over it, faded by alpha.
// Without an open layer it does nothing.
void Device::EndLayer(float alpha) {
  if (_outer.empty()) return;
  SetTarget(_outer.back());
  _outer.pop_back();
  glBindVertexArray(_empty);
  glUseProgram(_copy.Name);
  glUniform4f(_copy.Step, alpha, 0, 0, 0);
  // After the pop, the size is the depth of the layer that just ended: with two open layers it
  // drops to 1, the index of the inner one.
  glBindTexture(GL_TEXTURE_2D, _layers[_outer.size()]->_handle);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

// Blur may replace the picture when the size changes, so its handle is bound again each time.
void Device::CaptureBlur(float strength) {
  Blur(_behind, strength);
  BindBehind(_behind.Picture->_handle);
}

// Halves the drawn image until it is small, then blurs it horizontally and vertically. At strength 0 it only copies.
void Device::Blur(Blurred& into, float strength) {
  // Kept to read from and to restore at the end, as the passes below change _target.
  const Target screen = _target;
  // Blits obey the scissor box too, and it still describes the screen.
  glDisable(GL_SCISSOR_TEST);
  const Texture* source = nullptr;
  // Left, bottom, right and top of the part to read. After the first copy it starts at 0, so
  // area[2] and area[3] are then width and height.
  int area[] = {screen.X, screen.Y, screen.X + screen.Width, screen.Y + screen.Height};
  const auto copyTo = [&](const Texture& copy) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source ? source->_frame : screen.Frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, copy._frame);
    glBlitFramebuffer(area[0], area[1], area[2], area[3], 0, 0, copy.Width(), copy.Height(), GL_COLOR_BUFFER_BIT,
                      GL_LINEAR);
    source = &copy;
    area[0] = area[1] = 0, area[2] = copy.Width(), area[3] = copy.Height();
  };
  if (strength <= 0) {
    copyTo(Scratch(into.Picture, screen.Width, screen.Height));
    glEnable(GL_SCISSOR_TEST);
    return SetTarget(screen);
  }
  // Halves at least once. A width of 1080 at strength 1 goes to 540, 270 and 135, which is within
  // 160. At strength 4 it goes on to 67 and 33, as 33 * 4 = 132, so a higher strength blurs a
  // smaller picture.
  for (std::size_t i = 0; i == 0 || static_cast<float>(area[2]) * strength > MaxBlurWidth; ++i) {
    if (into.Halves.size() <= i) into.Halves.emplace_back();
    copyTo(Scratch(into.Halves[i], (area[2] - area[0]) / 2, (area[3] - area[1]) / 2));
  }
  const int width = area[2], height = area[3];
  Scratch(into.Scratch, width, height);
  Scratch(into.Picture, width, height);
  // Each pass has to replace the old pixels, not mix with them.
  glDisable(GL_BLEND);
  glBindVertexArray(_empty);
  glUseProgram(_blurProgram.Name);
  // Three rounds of a horizontal pass into Scratch and a vertical one into Picture, with reach 1,
  // 1.6 and 2.2. Taking turns matters, because a texture must not be read while it is drawn to.
  // The even count makes the last pass end in Picture.
  for (int i = 0; i < 6; ++i) {
    const Texture& to = i % 2 ? *into.Picture : *into.Scratch;
    const float reach = 1.0f + static_cast<float>(i / 2) * 0.6f;
    SetTarget({to._frame, 0, 0, width, height});
    glBindTexture(GL_TEXTURE_2D, source->_handle);
    glUniform4f(_blurProgram.Step, i % 2 ? 0 : reach / static_cast<float>(width),
                i % 2 ? reach / static_cast<float>(height) : 0, 0, 0);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    source = &to;
  }
  glEnable(GL_BLEND);
  glEnable(GL_SCISSOR_TEST);
  SetTarget(screen);
}

// A window that is wider than the game shows the game's surroundings beside it, softly and darkened.
void Device::DrawSideBars() {
  constexpr float Softness = 4, Edge = 0.1f;  // most popups leave the outer tenth free
  const Vec2Int window = Screen::Current().WindowPixels();
  const Rect column = Screen::Current().Column();
  const int left = static_cast<int>(column.x), width = static_cast<int>(column.width);
  // In a window of 2000 pixels, a column at 460 with width 1080 leaves 460 for the right bar.
  const int right = window.x - left - width;
  if (left + right <= 0) return;
  // Blur reads from the current target, so this selects the game's column at full window height.
  SetTarget({_screenFrame, left, 0, width, window.y});
  Blur(_beside, Softness);
  glDisable(GL_STENCIL_TEST);
  glBindVertexArray(_empty);
  glUseProgram(_sideBar.Name);
  glBindTexture(GL_TEXTURE_2D, _beside.Picture->_handle);
  for (const bool isRight : {false, true}) {
    const int bar = isRight ? right : left;
    if (bar <= 0) continue;
    SetTarget({_screenFrame, isRight ? left + width : 0, 0, bar, window.y});
    // A bar shows as much of the game as it is wide, up to a tenth: 54 pixels beside 1080 show
    // 0.05, while 460 are limited to 0.1 and look stretched.
    glUniform4f(_sideBar.Step, std::min(Edge, static_cast<float>(bar) / static_cast<float>(width)), isRight, 0, 0);
    glDrawArrays(GL_TRIANGLES, 0, 3);
  }
}

// The stencil buffer holds eight mask sets at a time, one per bit.
void Device::DrawMasks(const DrawList& list, int block) {
  // Mask set 11 is in block 1 at bit 3. Needing another block clears the stencil buffer and draws
  // that block's masks again, so calls that alternate between blocks are costly.
  _maskBlock = block;
  // Clearing obeys the stencil write mask, which is 0 after an earlier run.
  glStencilMask(0xff);
  glClearStencil(0);
  glClear(GL_STENCIL_BUFFER_BIT);
  // Masks leave their shape in the stencil buffer only, not in the picture.
  glColorMask(false, false, false, false);
  glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
  // Looks through the camera's calls up to CameraEndCall, beyond the current segment, since its
  // masks may be in another one.
  for (int i = _camera->FirstCall; i < _camera->CameraEndCall; ++i) {
    const DrawList::Call& call = list._calls[static_cast<std::size_t>(i)];
    if (call.What.Mask != DrawList::Masking::Draws || call.What.MaskSet / 8 != block) continue;
    // Only this set's bit can be written, so the reference 0xff sets it and leaves the other
    // seven. Several masks of one set add up.
    glStencilMask(1u << call.What.MaskSet % 8);
    glStencilFunc(GL_ALWAYS, 0xff, 0xff);
    DrawCall(list, call);
  }
  glStencilMask(0);
  glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
  glColorMask(true, true, true, true);
}

void Device::DrawCall(const DrawList& list, const DrawList::Call& call) {
  // Binding may upload the texture and notes when it was drawn, though the list holds it as const.
  auto& picture = const_cast<Texture&>(*call.What.Picture);
  using Masking = DrawList::Masking;
  const Masking mask = call.What.Mask;
  // A call that draws a mask matches neither branch, so the stencil test stays on as the masked
  // call left it, and DrawMasks is not entered again.
  if (mask == Masking::Inside || mask == Masking::Outside) {
    glEnable(GL_STENCIL_TEST);
    // This draws other calls and changes program, texture and stencil function, so it must come
    // before this call sets its own.
    if (call.What.MaskSet / 8 != _maskBlock) DrawMasks(list, call.What.MaskSet / 8);
    const int bit = 1 << call.What.MaskSet % 8;
    // For set 11 the bit is 8: inside needs it set, outside needs it to be 0. The last argument
    // hides the other sets.
    glStencilFunc(GL_EQUAL, mask == Masking::Inside ? bit : 0, static_cast<unsigned>(bit));
  } else if (mask == Masking::None) {
    glDisable(GL_STENCIL_TEST);
  }
  const Material& material = *call.What.UsedMaterial;
  const Look& look = material.GetLook();
  const Program& program = ProgramFor(look);
  Bind(picture);
  glUseProgram(program.Name);
  glUniform4fv(program.View, 2, _view);
  glUniform4fv(program.Values, static_cast<int>(look.Properties.size()), &material._values[0].x);
  glUniform1i(program.Keywords, static_cast<int>(material._keywords));
  // Starts over every hour, because a float would lose the fine steps between frames as the time
  // grows.
  glUniform1f(program.Time, static_cast<float>(std::fmod(Time::Now(), 3600)));
  glUniform4f(program.Area, static_cast<float>(_target.X), static_cast<float>(_target.Y),
              static_cast<float>(_target.Width), static_cast<float>(_target.Height));
  // Keeps only the part of the target that the source does not cover: alpha 0.25 leaves 75 percent
  // of it. The usual blending is restored below, since other calls rely on it.
  if (look.Erases) glBlendFunc(GL_ZERO, GL_ONE_MINUS_SRC_ALPHA);
  glBindVertexArray(call.What.IsWide ? _wide : _narrow);
  // The offset is in bytes, four per index, so index 6 starts at byte 24.
  glDrawElements(GL_TRIANGLES, static_cast<int>(call.IndexCount), GL_UNSIGNED_INT,
                 reinterpret_cast<void*>(std::size_t(call.FirstIndex) * 4));
  if (look.Erases) glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

// Tells whether the list can be drawn without a picture that was put away and is not ready yet.
// The loop goes on after the first such picture, so each one is asked.
bool Device::HasPictures(const DrawList& list) {
  _isWaitingForPictures = false;
  for (const DrawList::Call& call : list._calls) {
    auto& picture = const_cast<Texture&>(*call.What.Picture);
    if (picture.IsPutAway() && !picture.IsReadyForUpload()) _isWaitingForPictures = true;
  }
  return !_isWaitingForPictures;
}

// Draws one whole frame: buffers, common state, a black window, the segments in order, and last
// the side bars, which need the finished game picture.
void Device::Draw(const DrawList& list) {
  _isWaitingForPictures = false;
  // With a vertex array bound, binding the index buffer below would change that array.
  glBindVertexArray(0);
  Send(GL_ARRAY_BUFFER, _buffers[0], list._vertices);
  Send(GL_ARRAY_BUFFER, _buffers[1], list._wide);
  Send(GL_ELEMENT_ARRAY_BUFFER, _buffers[2], list._sorted);

  const Vec2Int window = Screen::Current().WindowPixels();
  glEnable(GL_SCISSOR_TEST);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // Without a visible window the frame goes to a texture, from which Read can fetch it. Frame 0 is
  // the window itself.
  _screenFrame = _isVisible ? 0 : Scratch(_screen, window.x, window.y)._frame;
  SetTarget({_screenFrame, 0, 0, window.x, window.y});
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  for (const DrawList::Segment& segment : list._segments) {
    switch (segment.What) {
      case DrawList::Segment::Camera: BeginCamera(segment); break;
      case DrawList::Segment::LayerBegin: BeginLayer(); break;
      case DrawList::Segment::LayerEnd: EndLayer(segment.Alpha); break;
      case DrawList::Segment::Blur: CaptureBlur(segment.Alpha); break;
    }
    for (int i = segment.FirstCall; i < segment.EndCall; ++i) {
      const DrawList::Call& call = list._calls[static_cast<std::size_t>(i)];
      // Masks are drawn by DrawMasks, when a masked call needs them.
      if (call.What.Mask != DrawList::Masking::Draws) DrawCall(list, call);
    }
  }
  // The last masked call may have left the test on, which would cut holes into the bars.
  glDisable(GL_STENCIL_TEST);
  DrawSideBars();
}

// Copies the game's column of the last frame, without the side bars.
Picture Device::Read() const {
  const Rect column = Screen::Current().Column();
  Picture picture(static_cast<int>(column.width), static_cast<int>(column.height));
  std::vector<std::uint8_t> rows(picture.bytes.size());
  glBindFramebuffer(GL_FRAMEBUFFER, _screenFrame);
  glReadPixels(static_cast<int>(column.x), static_cast<int>(column.y), picture.width, picture.height, GL_RGBA,
               GL_UNSIGNED_BYTE, rows.data());
  const std::size_t row = static_cast<std::size_t>(picture.width) * 4;
  // OpenGL returns the bottom row first, so the rows are reversed: with height 100, row 0 comes
  // from row 99.
  for (int y = 0; y < picture.height; ++y)
    std::memcpy(picture.At(0, y), rows.data() + static_cast<std::size_t>(picture.height - 1 - y) * row, row);
  // Makes the picture opaque, whatever alpha blending left in the frame.
  for (std::size_t i = 3; i < picture.bytes.size(); i += 4) picture.bytes[i] = 255;
  return picture;
}

}  // namespace Engine
