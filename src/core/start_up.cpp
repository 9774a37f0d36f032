/*
 * Fills the session's service locator with the core services and leaves those alone that are
 * already registered, so an earlier registration wins. The order matters: the application actions
 * come first, because the saving faults and the timer updater are constructed with a reference to
 * them.
 */
#include "app/start_up.h"
#include "core/application_actions.h"
#include "core/build_settings.h"
#include "core/device_identifier_provider.h"
#include "core/file_encryption.h"
#include "core/game_parameters.h"
#include "core/saving_faults.h"
#include "core/scene_data_manager.h"
#include "core/sound_settings.h"
#include "core/timer_manager.h"

void startUp::core() {
    GameSession& session = *GameSession::Instance();
    IServiceLocator& locator = *session.serviceLocator;
    registerIfAbsent<IFileEncryption>([] { return std::make_unique<AESFileEncryption>(Env::FILE_KEY); });
    registerComponentIfAbsent<IApplicationActions, ApplicationActions>();
    registerComponentIfAbsent<ISceneDataManager, SceneDataManager>();
    if (!locator.hasService<SavingFaults>())
        locator.registerService(std::make_unique<SavingFaults>(service<IApplicationActions>()));
    if (!locator.hasService<ITimerManager>()) {
        auto timers = std::make_unique<TimerManager>();
        // The updater keeps a reference to the manager, so it is built while `timers` still owns
        // it. The move below hands over ownership only; the manager stays at the same address.
        locator.registerService(std::make_unique<TimerManagerUpdater>(*timers, service<IApplicationActions>()));
        locator.registerService<ITimerManager>(std::move(timers));
    }
    registerIfAbsent<IGameParametersProvider>([&] {
        auto gameParameters = std::make_unique<GameParametersProvider>();
        session.fillParameters(*gameParameters);
        return gameParameters;
    });
    registerIfAbsent<IDeviceIdentifierProvider>([] { return std::make_unique<DeviceIdentifierProvider>(); });
    registerIfAbsent<ISoundSettings>([] { return std::make_unique<SoundSettings>(); });
}
