#include "screen.h"

#include "frame.h"
#include "layout.h"
#include "page_shelf.h"
#include "painter.h"
#include "pointer.h"
#include "services.h"
#include "text.h"
#include "widgets.h"

#include <SDL.h>
#include <algorithm>
#include <png.h>

namespace {
constexpr int SMALLEST_WINDOW = 320;
constexpr const char* DRIVER = "opengles2"; // the same for windows and pictures, so that they are alike to the pixel

Vec2 outputSize(SDL_Renderer* renderer) {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(renderer, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

SDL_Renderer* newRenderer(SDL_Window* window, Uint32 flags) {
    SDL_Renderer* made = SDL_CreateRenderer(window, -1, flags);
    if (!made || canBlendPages(made)) return made;
    SDL_DestroyRenderer(made); // SDL's own drawing, to which it falls back: every picture would lie in a black box
    return nullptr;
}

void describeGraphics(SDL_Renderer* renderer, Device& device) {
    constexpr unsigned GL_RENDERER = 0x1F01;
    using GetString = const char* (*)(unsigned);
    const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
    const char* const name = getString ? getString(GL_RENDERER) : nullptr;
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(renderer, &info);
    device.graphics = name ? name : info.name;
    device.largestTexture = std::max(info.max_texture_width, info.max_texture_height);
}

char keyOf(SDL_Keycode code) { // none: 0
    switch (code) {
    case SDLK_BACKSPACE: return keys::BACK;
    case SDLK_DELETE: return keys::DELETE;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return keys::DONE;
    case SDLK_LEFT: return keys::LEFT;
    case SDLK_RIGHT: return keys::RIGHT;
    case SDLK_HOME: return keys::FIRST;
    case SDLK_END: return keys::LAST;
    default: return 0;
    }
}
}

std::unique_ptr<Screen> Screen::open(Kind kind, const std::string& title, Vec2 largest) {
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1"); // naming a renderer would switch it off
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, DRIVER);
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // the tap that brings the window to the front counts too
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    if (kind == Kind::PICTURE) {
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE); // whatever the environment says
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // nobody would ask for the event that they make
    }
    // Without a display SDL would fall back to drawing where nobody sees it.
    const bool mayBeUnseen = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    const bool hasVideo = startVideo();
    if (!hasVideo || (!mayBeUnseen && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen")) {
        engine().log.error("There is no display to open a window on. --picture draws without one.");
        if (hasVideo) SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    }
    const Vec2 size = engine().device.screen + engine().device.edge * 2;
    largest = {std::max(size.x, largest.x), std::max(size.y, largest.y)};
    const Uint32 flags = kind == Kind::WINDOW ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN;
    SDL_Window* window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                          static_cast<int>(largest.x), static_cast<int>(largest.y), flags);
    SDL_Renderer* renderer = window ? newRenderer(window, kind == Kind::WINDOW ? SDL_RENDERER_PRESENTVSYNC : 0) : nullptr;
    if (!renderer) {
        engine().log.error(
            concat("Nothing can be drawn here (", SDL_GetError(), "). OpenGL ES 2 is needed, from a driver or Mesa."));
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    }
    if (largest != size) SDL_SetWindowSize(window, static_cast<int>(size.x), static_cast<int>(size.y));
    describeGraphics(renderer, engine().device);
    if (kind == Kind::WINDOW) SDL_SetWindowMinimumSize(window, SMALLEST_WINDOW, SMALLEST_WINDOW * 3 / 4);
    return std::unique_ptr<Screen>(new Screen(window, renderer));
}

Screen::Screen(SDL_Window* window, SDL_Renderer* renderer)
    : window(window), renderer(renderer), painter(std::make_unique<Painter>(renderer)) {
    SDL_StopTextInput();
    take({Input::Kind::SIZE, 0, outputSize(renderer)});
}

Screen::~Screen() {
    painter.reset();
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Vec2 Screen::pixelsPerPoint() const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    const Vec2 size = outputSize(renderer);
    return {size.x / static_cast<float>(width), size.y / static_cast<float>(height)};
}

void Screen::keepInSight(const Graphic& field) const { // phones move the picture up where their keyboard would cover it
    const Vec2 size = field.bounds().size * (Canvas::scale() / Canvas::unit()), scale = pixelsPerPoint();
    const Vec2 middle = Camera::main()->toScreen(field.bounds().centre);
    const Vec2 corner = edge() + Vec2{middle.x - size.x / 2, engine().device.screen.y - middle.y - size.y / 2};
    const SDL_Rect place{static_cast<int>(corner.x / scale.x), static_cast<int>(corner.y / scale.y),
                         static_cast<int>(size.x / scale.x), static_cast<int>(size.y / scale.y)};
    SDL_SetTextInputRect(&place);
}

Screen::Arrivals Screen::poll() {
    // The keyboard follows the field that is being edited.
    if (const InputField* field = InputField::edited(); field != typedInto) {
        typedInto = field;
        if (field) keepInSight(*field->get<Graphic>());
        field ? SDL_StartTextInput() : SDL_StopTextInput();
    }

    Arrivals arrivals;
    const Vec2 size = outputSize(renderer), scale = pixelsPerPoint();
    const auto touch = [&](Input::Kind kind, int finger, float x, float y) {
        const Vec2 at = fromPicture({x, y}), end = engine().device.screen;
        const bool isOnEdge = at.x < 0 || at.y < 0 || at.x > end.x || at.y > end.y;
        if (kind != Input::Kind::DOWN || !isOnEdge) arrivals.inputs.push_back({kind, finger, at});
    };
    const auto type = [&](std::string text) { arrivals.inputs.push_back({Input::Kind::TEXT, 0, {}, std::move(text)}); };
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT: arrivals.isClosed = true; break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                touch(event.type == SDL_MOUSEBUTTONDOWN ? Input::Kind::DOWN : Input::Kind::UP, pointer::MOUSE,
                      static_cast<float>(event.button.x) * scale.x, static_cast<float>(event.button.y) * scale.y);
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.state & SDL_BUTTON_LMASK)
                touch(Input::Kind::MOVE, pointer::MOUSE, static_cast<float>(event.motion.x) * scale.x,
                      static_cast<float>(event.motion.y) * scale.y);
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            touch(event.type == SDL_FINGERDOWN ? Input::Kind::DOWN
                  : event.type == SDL_FINGERUP ? Input::Kind::UP
                                               : Input::Kind::MOVE,
                  static_cast<int>(event.tfinger.fingerId), event.tfinger.x * size.x, event.tfinger.y * size.y);
            break;
        case SDL_TEXTINPUT: type(event.text.text); break;
        case SDL_KEYDOWN:
            if (const char key = typedInto ? keyOf(event.key.keysym.sym) : 0) type({key});
            break;
        case SDL_WINDOWEVENT:
            painter->forget();
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
                arrivals.inputs.push_back({Input::Kind::SIZE, 0, outputSize(renderer)});
            else if (event.window.event == SDL_WINDOWEVENT_MINIMIZED)
                arrivals.inputs.push_back({Input::Kind::PAUSE});
            else if (event.window.event == SDL_WINDOWEVENT_RESTORED)
                arrivals.inputs.push_back({Input::Kind::RESUME});
            break;
        case SDL_RENDER_DEVICE_RESET:
            if (renew()) break;
            arrivals.isClosed = true;
            return arrivals;
        default: break;
        }
    }
    return arrivals;
}

bool Screen::renew() {
    painter.reset();
    SDL_DestroyRenderer(renderer);
    renderer = newRenderer(window, SDL_RENDERER_PRESENTVSYNC);
    if (renderer)
        painter = std::make_unique<Painter>(renderer);
    else
        engine().log.error(concat("Nothing can be drawn any more: ", SDL_GetError()));
    return renderer != nullptr;
}

void Screen::resize(Vec2 pixels) {
    const Vec2 scale = pixelsPerPoint();
    SDL_SetWindowSize(window, static_cast<int>(pixels.x / scale.x), static_cast<int>(pixels.y / scale.y));
}
void Screen::draw(float share) {
    leaveEdges();
    painter->frame(engine().device.screen, share);
}
void Screen::drawBetween(float share) {
    leaveEdges();
    painter->between(engine().device.screen, share);
}

Vec2 Screen::edge() const { // from the upper left corner
    const Device& device = engine().device;
    return {device.edge.x, outputSize(renderer).y - device.edge.y - device.screen.y};
}
void Screen::leaveEdges() {
    const Vec2 from = edge(), size = engine().device.screen;
    const SDL_Rect used{static_cast<int>(from.x), static_cast<int>(from.y), static_cast<int>(size.x), static_cast<int>(size.y)};
    SDL_RenderSetViewport(renderer, &used);
}
Vec2 Screen::fromPicture(Vec2 at) const { return {at.x - edge().x, engine().device.screen.y - (at.y - edge().y)}; }
int Screen::picturesASecond() const {
    SDL_DisplayMode mode{};
    return SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0 && mode.refresh_rate > 0 ? mode.refresh_rate
                                                                                                             : 60;
}
bool Screen::fetchPages() { return painter->fetchPages(engine().device.screen); }

bool Screen::show() {
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN) { // nothing else waits for these frames, and their memory would pile up
        std::uint32_t pixel = 0;
        SDL_Rect corner;
        SDL_RenderGetViewport(renderer, &corner);
        corner.w = corner.h = 1;
        SDL_RenderReadPixels(renderer, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
    }
    return painter->present();
}

PagePixels Screen::picture() const { return painter->read(outputSize(renderer)); }
int Screen::drawCalls() const { return painter->drawCalls(); }
std::size_t Screen::pageBytes() const { return painter->pageBytes(); }

bool startVideo() {
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"); // first: an X server keeps its screen lit if SDL hears of it later
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

void take(const Input& input) {
    switch (input.kind) {
    case Input::Kind::DOWN: return pointer::down(input.finger, input.position);
    case Input::Kind::MOVE: return pointer::move(input.finger, input.position);
    case Input::Kind::UP: return pointer::up(input.finger, input.position);
    case Input::Kind::TEXT: return pointer::type(input.text);
    case Input::Kind::SIZE: {
        Device& device = engine().device;
        device.fill(input.position);
        return device.resized();
    }
    case Input::Kind::LOADING: return objects::awaitPages();
    case Input::Kind::LOADED: return objects::pagesArrived();
    case Input::Kind::PAUSE:
    case Input::Kind::RESUME:
    case Input::Kind::TIME: return;
    }
}

bool writePng(const std::string& path, const PagePixels& pixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(pixels.width);
    image.height = static_cast<png_uint_32>(pixels.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    return png_image_write_to_file(&image, path.c_str(), 0, pixels.bytes.data(), 0, nullptr) != 0;
}
