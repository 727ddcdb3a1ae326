// Says whether this version would change a folder of data, as `server/deploy/exchange.sh` wants to know: npm run fit FOLDER
import { fitOf } from '../server/core/database';

try {
  console.log(fitOf(process.argv[2] ?? ''));
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
