// Each file registers the operations of one area.
import './monitor'
import './codes'
import './hospitals'
import './login'
import './regions'
import './system'
